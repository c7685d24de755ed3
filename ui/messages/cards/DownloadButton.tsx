import type { Message } from '../../../shared/records';
import { SaveToComputerIcon } from '../../icons';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { downloadFile } from './messageFile';
import './DownloadButton.css';

/** Shown beside a file that hasn't been downloaded. */
export function DownloadButton({ message }: { message: Message<'media/image' | 'file/regular-file'> }) {
  const text = useText();
  return (
    <IconButton
      color="--Ic04"
      isSmall
      className="download-button"
      Icon={SaveToComputerIcon}
      title={text('download')}
      onClick={() => downloadFile(message)}
    />
  );
}
