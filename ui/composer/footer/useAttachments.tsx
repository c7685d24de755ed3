import { type RefObject, useRef, useState } from 'react';
import type { ComposerMode, Piece } from '../../../shared/records';
import { alertManager } from '../../services/alertManager';
import { openDialog } from '../../services/dialogs';
import { beforeLeaving } from '../../services/here';
import { logger } from '../../services/logger';
import { useSession } from '../../services/session';
import { type Destination, hasFolder, uploadDownloadManager } from '../../services/transfers';
import { type ActiveChannel, useAppDispatch } from '../../store';
import { type MessageKey, useText } from '../../texts';
import { useFileDrop } from '../../widgets/useFileDrop';
import { FileSendDialog } from '../dialogs/FileSendDialog';
import type { Editor } from '../editor';
import { areForText, refuse, sendFile, sendFromDrive, sendPicture, sendWrittenPicture, sourceOf } from './attachments';

/** Handles the pictures and files that are pasted, dropped or chosen for a conversation. */
export function useAttachments(
  channel: ActiveChannel,
  editor: RefObject<Editor | null>,
  mode: ComposerMode['kind'] | undefined,
) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { enable_image_send, enable_file_send } = useSession(({ config }) => config);
  const [pasted, setPasted] = useState<readonly File[]>([]);

  /** If the user changes the enterprise, this is finished first, so that nothing is lost. */
  const give = (work: Promise<unknown>) => attempt(beforeLeaving(work));
  const attempt = (work: Promise<unknown>, failed: MessageKey = 'sendFailedTryLater') =>
    void work.catch(error => {
      logger.error('a file could not be sent', error);
      alertManager.alert(text(failed), 'warning');
    });
  const isRefused = async (files: readonly File[]) => refuse(mode) || (await hasFolder(files));

  /** Sends what belongs together, so that it arrives in this order. One that fails holds up no other. */
  async function sendInOrder<One>(all: readonly One[], sendOne: (one: One, to: Destination) => Promise<unknown>) {
    const to = { volume: channel.id, batch: crypto.randomUUID() };
    const failures: unknown[] = [];
    for (const one of all) await sendOne(one, to).catch(error => failures.push(error));
    if (failures.length) throw failures[0];
  }
  async function sendAll(files: readonly File[], sendOne = sendFile) {
    if (!(await isRefused(files))) await sendInOrder(files, sendOne);
  }
  async function takePasted(files: readonly File[]) {
    if (await isRefused(files)) return;
    if (await areForText(files)) {
      if (enable_image_send === 0) return;
      const pictures: Piece[] = [];
      for (const file of files) pictures.push({ type: 'picture', source: await sourceOf(file) });
      editor.current?.insert(...pictures); // together, so that one undo takes them
    } else if (enable_file_send !== 0) {
      setPasted(files);
    }
  }

  async function shareFromDrive() {
    if (refuse(mode)) return;
    const sizeLimit = uploadDownloadManager.upFileSizeMax;
    const file = await openDialog('chooseDriveFile', { title: text('selectFileToSend'), sizeLimit });
    if (file) await dispatch(sendFromDrive(file, channel));
  }

  const pasting = useRef<Promise<unknown>>(undefined);
  const paste = (files: readonly File[]) => {
    const taken = takePasted(files);
    attempt(taken);
    const all = Promise.allSettled([pasting.current, taken]).then(() => {
      if (pasting.current === all) pasting.current = undefined;
    });
    pasting.current = all;
  };

  const close = () => setPasted([]);
  const dropping = useFileDrop(enable_image_send !== 0 || enable_file_send !== 0, files => give(sendAll(files)));
  return {
    send: (files: readonly File[]) => give(sendAll(files)),
    /** Files that were chosen with the button for pictures. */
    sendPicked: (files: readonly File[]) => give(sendAll(files, sendPicture)),
    /** The pictures from the text. */
    sendWritten: (sources: readonly string[]) => give(sendInOrder(sources, sendWrittenPicture)),
    paste,
    /** Set while pasted pictures are being inserted into the text. */
    pasting,
    shareFromDrive: () => attempt(shareFromDrive(), 'sendFailed'),
    ...dropping,
    dialog: pasted.length > 0 && (
      <FileSendDialog
        files={pasted}
        receiver={channel}
        onClose={close}
        onConfirm={() => {
          close();
          give(sendAll(pasted));
        }}
      />
    ),
  };
}
