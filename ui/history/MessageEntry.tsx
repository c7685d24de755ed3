import { memo } from 'react';
import type { Message, MessageContents } from '../../shared/records';
import { type CardProps, MessageBody } from '../messages/cards';
import { useLive } from '../services/live';
import { eventMembers, extractMessageSummary, recalled, secrecyOf, useNames } from '../services/messages';
import { useSenderName } from '../services/people';
import { useDayAndClock } from '../services/today';
import { useText } from '../texts';
import { SenderAvatar } from '../widgets/SenderAvatar';
import { useOwnText } from './texts';
import './MessageEntry.css';

interface MessageEntryProps extends Pick<CardProps<never>, 'place' | 'keyword'> {
  message: Message;
  /** Opens the message in its conversation. */
  locate?: (message: Message) => void;
  /** For lists of files or links: shows the file or link first, and its sender last. */
  isCompact?: boolean;
}

/** Whether the person has joined the group without being invited. */
function hasJoined({ text, extra }: MessageContents['text/system']) {
  return text === 'GROUP_MEMBER_ADD' && extra?.members?.some(one => typeof one !== 'string' && one.id === extra.fromid);
}

/** A line about an event in the group or a recalled message. */
function EventLine({ message }: { message: Message }) {
  const text = useText();
  const line = useNames(nameOf => {
    const { isRecalled, recall, content } = message;
    const notice = content.messageType === 'text/announce' ? 'recalledGroupAnnouncement' : 'recalledMessage';
    if (isRecalled) return text(notice, { recaller: (recall && nameOf(recall.from.id)) || recall?.from.name || '' });
    if (hasJoined(content as MessageContents['text/system']))
      return text('someoneJoinedChatWithHistory', { joiner: eventMembers(content, nameOf) });
    return extractMessageSummary(message, text, nameOf);
  });
  return line && <p className="history-event">{line}</p>;
}

/** A message outside its conversation, with its sender and time. The body is drawn as in the conversation. */
export const MessageEntry = memo(({ message, place, keyword, locate, isCompact }: MessageEntryProps) => {
  const text = useText();
  const time = useDayAndClock(message.creationDate);
  const ownText = useOwnText();
  const { from, type, isRecalled } = message;
  const name = useSenderName(from);
  const isGone = useLive(recalled, place === 'favorite' ? '' : message.id); // a favorite is a copy, which stays
  if (type === 'text/system' || isRecalled)
    return (
      <li>
        <EventLine message={message} />
      </li>
    );
  const label = secrecyOf(message.content);
  if (isGone)
    return (
      // What is read once is recalled by its reader.
      label !== 'burnAfterReading' && (
        <li>
          <p className="history-event">{text('messageRecalled')}</p>
        </li>
      )
    );
  return (
    <li className={`history-entry ${isCompact ? 'history-entry-compact' : ''}`}>
      {!isCompact && (
        <>
          <div className="row-picture history-face">
            <SenderAvatar from={from} />
          </div>
          <span className="history-name">{name}</span>
        </>
      )}
      <div className="history-body">
        {label && <small>[{text(label)}]</small>}
        {label !== 'burnAfterReading' && <MessageBody message={message} place={place} keyword={keyword} />}
      </div>
      <span className="history-time">
        {message.creationDate > 0 && <time>{time}</time>}
        {isCompact && <span>{ownText('from', { name })}</span>}
        {locate && (
          <button type="button" className="history-locate" onClick={() => locate(message)}>
            {text('locateToChat')}
          </button>
        )}
      </span>
    </li>
  );
});

const takeKeyboard = (list: HTMLElement | null) => list?.focus();

/** The messages of a merged message, which a window shows alone: the keys scroll them at once. */
export const MessageEntries = ({ messages, place }: { messages: readonly Message[]; place: 'merged' | 'favorite' }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it
  <ul ref={takeKeyboard} tabIndex={0} className="history-entries">
    {messages.map((message, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two may have one id, and their order stays
      <MessageEntry key={at} message={message} place={place} />
    ))}
  </ul>
);
