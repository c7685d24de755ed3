import { id, list, type MergedMessage, type Message, mergedMessage, time, toMessage } from '../../../shared/records';
import { filterImageMessages } from '../utils/files';

/** What an entry says of itself counts where its content leaves that empty. */
const filled = (content: object = {}) =>
  Object.fromEntries(Object.entries(content).filter(([, value]) => value !== ''));

function messageOf(entry: MergedMessage, channel: string, carried?: string): Message {
  const { type, sendUserId, sendUserName, sendTime, tmpId, display, parentCid: _, content, ...own } = entry;
  const said = { ...own, ...filled(content) };
  const message = toMessage(
    {
      id: carried || tmpId || id(own.media) || id(own.raw?.media) || `${sendTime}`,
      ...{ type, channel },
      from: { user: sendUserId, userName: sendUserName },
      // `display` is the text with names in place of its mentions.
      content: display ? { ...said, text: display, mentions: {} } : said,
    },
    '',
  );
  return { ...message, creationDate: time(sendTime * 1000) ?? 0 };
}

/**
 * Turns the entries of a merged message or a favorite back into messages; their files lie in `channel`. Each picture
 * knows the others, so that one can leaf through them. In what somebody else has merged the ids are made from that of
 * the message around it, `carrier`: with ids of the sender's choice a file could take the place of another message's.
 */
export function messagesIn(entries: unknown, channel: string, carrier?: string) {
  const messages = (list(mergedMessage)(entries) ?? []).map((entry, place) =>
    messageOf(entry, channel, carrier && `${carrier}_${place}`),
  );
  const imgMsgList = filterImageMessages(messages);
  return messages.map(message => (message.type === 'media/image' ? { ...message, imgMsgList } : message));
}
