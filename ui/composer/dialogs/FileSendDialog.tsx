/*
 * Shows the receiver and a list of the files with their kind, name and size, and leaves the
 * sending to its parent.
 */
import type { ChannelListItem } from '../../../shared/records';
import { getFileCategory, transferFileSize } from '../../services/utils/files';
import { useText } from '../../texts';
import { useChannelTitle } from '../../widgets/channelTitle';
import { DialogBox } from '../../widgets/DialogBox';
import { FilePicture } from '../../widgets/FilePicture';
import './dialogs.css';

interface FileSendDialogProps {
  files: readonly File[];
  receiver: ChannelListItem;
  /**
   * Gets no files, so whoever opens the dialog must keep them until the answer.
   */
  onConfirm(): void;
  onClose(): void;
}

/** Asks whether pasted files are to be sent. */
export function FileSendDialog({ files, receiver, onConfirm, onClose }: FileSendDialogProps) {
  const text = useText();
  // `useChannelTitle` is a hook although it is called within the markup. It has to run in each
  // render, so neither a condition around it nor an early return above it is possible.
  return (
    <DialogBox title={text('sendFile')} confirmTitle={text('sendButton')} onConfirm={onConfirm} onClose={onClose}>
      <p className="file-send-receiver">
        {text('sendTo')} <b>{useChannelTitle(receiver)}</b>
      </p>
      <ul className="file-send-list">
        {files.map((file, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two files may have one name, and the list never changes
          <li key={place}>
            <span className="file-send-picture">
              <FilePicture kind={getFileCategory(file.name)} />
            </span>
            <span className="file-send-name" title={file.name}>
              {file.name}
            </span>
            <span className="file-send-size">{transferFileSize(file.size)}</span>
          </li>
        ))}
      </ul>
    </DialogBox>
  );
}
