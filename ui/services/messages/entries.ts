import { type MergedMessage, type Message, type MessageContents, toMessage } from '../../../shared/records';
import { filterImageMessages } from '../utils/files';

function messageOf(entry: MergedMessage, channel: string, id?: string): Message {
  const { type, sendUserId, sendUserName, sendTime, tmpId, display, parentCid: _, content, ...own } = entry;
  const { media, raw } = own as Partial<MessageContents['media/image'] & MessageContents['file/regular-file']>;
  const said = { ...own, ...(content as object | undefined) };
  return toMessage(
    {
      id: id || tmpId || media || raw?.media || `${sendTime}`,
      ...{ type, channel, creationDate: (Number(sendTime) || 0) * 1000 },
      from: { user: sendUserId ?? '', userName: sendUserName },
      // Names stand in it already.
      content: typeof display === 'string' && display ? { ...said, text: display, mentions: {} } : said,
    },
    '',
  );
}

/**
 * The messages of a merged forward or a favorite as they were, without empty ones; their files lie in `channel`. A
 * picture has the others beside it, to be leafed through. What somebody else has merged gets ids from the message that
 * carries it, `carrier`: with those in it their files could take the place of other people's.
 */
export function messagesIn(entries: readonly (MergedMessage | null)[] = [], channel: string, carrier?: string) {
  const messages = entries.flatMap((entry, place) =>
    entry?.type ? messageOf(entry, channel, carrier && `${carrier}_${place}`) : [],
  );
  const imgMsgList = filterImageMessages(messages);
  return messages.map(message => (message.type === 'media/image' ? { ...message, imgMsgList } : message));
}
