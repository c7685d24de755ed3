import { useText } from '../../texts';

/** The changes in a version, one per line. */
export const ReleaseNoteList = ({ notes }: { notes: readonly string[] }) => (
  <section className="update-notes">
    <h2 className="rows-title">{useText()('thisUpdate')}</h2>
    <ul>
      {notes.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change
        <li key={index}>{line}</li>
      ))}
    </ul>
  </section>
);
