import type { WindowProps } from '../../shared/records';

/** Stands in for a screen that isn't built yet: what kind of window it is, and what it was opened with. */
export default function PlainWindow({ type, props }: WindowProps) {
  return (
    <pre data-title-strip style={{ height: '100%', boxSizing: 'border-box', margin: 0, padding: 24, overflow: 'auto' }}>
      {type} {JSON.stringify(props, null, 2)}
    </pre>
  );
}
