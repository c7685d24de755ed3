import { type MergedMessage, type Message, type MessageContents, toMessage } from '../../../shared/records';
import { filterImageMessages } from '../utils/files';

function messageOf(entry: MergedMessage, channel: string, id?: string): Message {
  const { type, sendUserId, sendUserName, sendTime, tmpId, display, parentCid: _, content, ...own } = entry;
  const { media, raw } = own as Partial<MessageContents['media/image'] & MessageContents['file/regular-file']>;
  const said = { ...own, ...content };
  return toMessage(
    {
      id: id || tmpId || media || raw?.media || `${sendTime}`,
      ...{ type, channel, creationDate: (Number(sendTime) || 0) * 1000 },
      from: { user: sendUserId ?? '', userName: sendUserName },
      // `display` is the text with names in place of its mentions.
      content: typeof display === 'string' && display ? { ...said, text: display, mentions: {} } : said,
    },
    '',
  );
}

/**
 * Turns the entries of a merged message or a favorite back into messages; their files lie in `channel`. Each picture
 * knows the others, so that one can leaf through them. In what somebody else has merged the ids are made from that of
 * the message around it, `carrier`: with ids of the sender's choice a file could take the place of another message's.
 */
export function messagesIn(entries: readonly (MergedMessage | null)[] | undefined, channel: string, carrier?: string) {
  // Earlier versions have stored what their senders had put there.
  const messages = (Array.isArray(entries) ? entries : []).flatMap((entry: MergedMessage | null, place) =>
    entry?.type ? messageOf(entry, channel, carrier && `${carrier}_${place}`) : [],
  );
  const imgMsgList = filterImageMessages(messages);
  return messages.map(message => (message.type === 'media/image' ? { ...message, imgMsgList } : message));
}
