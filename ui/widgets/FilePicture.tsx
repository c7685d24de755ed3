import { circles } from '../icons/shapes';
import type { FileCategory } from '../services/utils/files';
import type { constants } from '../theme/colors';
import './FilePicture.css';

const SHEET = 'M9 3h15.5L34 12.5V34a3 3 0 0 1-3 3H9a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3z';
const FOLDER = 'M6 7h9.2a3 3 0 0 1 2.3 1.1L20 11h14a3 3 0 0 1 3 3v17a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V10a3 3 0 0 1 3-3z';
const PEOPLE = `${circles(3, [20, 19])}M13.5 29a6.5 5.5 0 0 1 13 0`;
const HILLS = `M10 32l6.5-8 4.5 5 3-3 6 6z${circles(2, [27, 19.5])}`;
const NOTE = `M17.5 31v-11l9-2v11${circles(2.5, [15, 31], [24, 29])}`;

interface Look {
  color: Extract<keyof typeof constants, `--file-${string}`>;
  /** Letters on the sheet, or a drawing. */
  letters?: string;
  sign?: string;
  /** Drawn instead of the sheet of paper. */
  shape?: string;
}
/** By kind of file. Messages, transfers and the cloud drive have different names for the same kind. */
const LOOKS: Record<string, Look> = {
  word: { color: '--file-word', letters: 'W' },
  excel: { color: '--file-excel', letters: 'X' },
  ppt: { color: '--file-slides', letters: 'P' },
  pdf: { color: '--file-pdf', letters: 'PDF' },
  txt: { color: '--file-text', sign: 'M12 21h16M12 26h16M12 31h10' },
  'html code': { color: '--file-program', sign: 'M16 20l-5 5.5 5 5.5M24 20l5 5.5-5 5.5' },
  js: { color: '--file-program', letters: 'JS' },
  'photos pic': { color: '--file-picture', sign: HILLS },
  'audios audio': { color: '--file-audio', sign: NOTE },
  'videos video': { color: '--file-video', sign: 'M16 19l11 6.5-11 6.5z' },
  zip: { color: '--file-archive', letters: 'ZIP' },
  rar: { color: '--file-archive', letters: 'RAR' },
  exe: { color: '--file-program', letters: 'EXE' },
  psd: { color: '--file-picture', letters: 'PSD' },
  folder: { color: '--file-folder', shape: FOLDER },
  disk: { color: '--file-folder', shape: FOLDER, sign: PEOPLE },
  unknown: { color: '--file-unknown', letters: '?' },
};
const looks = new Map(
  Object.entries(LOOKS).flatMap(([names, look]) => names.split(' ').map(name => [name, look] as const)),
);

/** The picture for a kind of file, a folder or a shared disk. It fills the element around it. */
export function FilePicture({ kind }: { kind: FileCategory | (string & {}) }) {
  const { color, letters, sign, shape } = looks.get(kind.toLowerCase()) ?? (LOOKS.unknown as Look);
  return (
    <svg className="file-picture" style={{ fill: `var(${color})` }} viewBox="0 0 40 40" aria-hidden="true">
      <path d={shape ?? SHEET} />
      {!shape && <path className="file-picture-corner" d="M24.5 3v6.5a3 3 0 0 0 3 3H34z" />}
      {sign && <path className="file-picture-sign" d={sign} />}
      {letters && (
        <text x="20" y="26" fontSize={letters.length > 1 ? 10 : 16}>
          {letters}
        </text>
      )}
    </svg>
  );
}
