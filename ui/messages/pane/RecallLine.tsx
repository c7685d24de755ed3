/*
 * Draws the note that stands for a recalled message and names who recalled it. For the author of a
 * plain text or a comment it adds a button for editing again, which a timer takes away while the
 * note is on screen. An announcement's text goes back to the notice page, any other to the
 * composer.
 */
import { useEffect, useState } from 'react';
import type { Message } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { recallerOf, useNames } from '../../services/messages';
import { getUid } from '../../services/session';
import { useAppDispatch } from '../../store';
import { openGroupNoticePage } from '../../store/chat/groupNotice';
import { showReEditText } from '../../store/chat/messageActions';
import { useText } from '../../texts';

/** For this time after writing a message, the user can get the text of a recalled message back into the composer. */
const REEDIT_MS = 300_000;

function useCanReEdit({ type, from, recall, creationDate }: Message) {
  const isOwnText =
    (type === 'text/plain' || type === 'comment/text-plain') && (from.user || recall?.from.id) === getUid();
  // Counted from the writing, not from the recall, and by the server's clock.
  const [isOver, setOver] = useState(() => serverTime() - creationDate >= REEDIT_MS);
  useEffect(() => {
    if (!isOwnText || isOver) return undefined;
    // A message written 240,000 ms ago leaves 60,000 ms for the button. The timer draws the note
    // again, which nothing else would do at that moment.
    const timer = setTimeout(() => setOver(true), creationDate + REEDIT_MS - serverTime());
    return () => clearTimeout(timer);
  }, [isOwnText, isOver, creationDate]);
  return isOwnText && !isOver;
}

/** Shown in place of a recalled message. */
export function RecallLine({ message }: { message: Message }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const canReEdit = useCanReEdit(message);
  const { channel, content } = message;
  const isAnnouncement = content.messageType === 'text/announce';
  const recaller = useNames(nameOf => recallerOf(message, text, nameOf));
  const reEdit = () =>
    dispatch(isAnnouncement ? openGroupNoticePage(channel, content.text, true) : showReEditText(message));
  return (
    <p className="system-message">
      {text(isAnnouncement ? 'recalledGroupAnnouncement' : 'recalledMessage', { recaller })}
      {canReEdit && (
        <button type="button" className="re-edit" onClick={() => void reEdit()}>
          {text('editAgain')}
        </button>
      )}
    </p>
  );
}
