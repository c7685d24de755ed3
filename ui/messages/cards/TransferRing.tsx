import type { TransferTask } from '../../../shared/records';
import { uploadDownloadManager } from '../../services/transfers';
import { transferFileSize } from '../../services/utils/files';
import { useText } from '../../texts';
import './TransferRing.css';

/** The progress of a message's upload or download. A click cancels it. */
export function TransferRing({ task: { id, progress, speed } }: { task: TransferTask }) {
  const text = useText();
  const percent = Math.floor(progress * 100);
  return (
    <button
      type="button"
      className="transfer-ring"
      title={speed ? `${transferFileSize(speed)}/s` : undefined}
      aria-label={`${text('cancel')} ${percent}%`}
      onClick={({ detail }) => detail > 1 || uploadDownloadManager.abort(id)} // a double click has just begun it
    >
      <svg viewBox="0 0 40 40" aria-hidden="true">
        <circle cx="20" cy="20" r="17" pathLength={1} strokeDasharray={`${progress} 1`} />
        <text x="20" y="20">
          {percent}
        </text>
        <path d="M15 15l10 10M25 15 15 25" />
      </svg>
    </button>
  );
}
