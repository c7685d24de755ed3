import type { Message } from '../../../shared/records';
import { SaveToComputerIcon } from '../../icons';
import { useText } from '../../texts';
import { downloadFile } from './messageFile';
import './DownloadButton.css';

/** Stands beside a file that isn't on this machine. */
export function DownloadButton({ message }: { message: Message<'media/image' | 'file/regular-file'> }) {
  const text = useText();
  return (
    <button
      type="button"
      className="icon-button icon-button-small download-button"
      title={text('download')}
      onClick={() => downloadFile(message)}
    >
      <SaveToComputerIcon width={20} height={20} color="--Ic04" />
    </button>
  );
}
