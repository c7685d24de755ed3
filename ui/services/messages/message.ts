import {
  type ChatMessage,
  type LegacyChatMessage,
  type Message,
  type MessageContent,
  messageSendState,
} from '../../../shared/records';
import { getUid } from '../session/identity';

/** The server's record as pages hold it. What only this client may say of a message is not taken from outside. */
export function messageOf(record: ChatMessage): Message {
  const { id, type, channel, content, creationDate, from, tracer } = record;
  const user = String(from?.user ?? '');
  const uploadId = record.uploadId ?? content?.uploadId;
  return {
    id: String(id),
    type,
    channel: String(channel),
    content: content ?? {},
    creationDate: new Date(creationDate).getTime(),
    from: { user, ...(from?.enterprise && { enterprise: String(from.enterprise) }) },
    sendState: messageSendState.SUCCESSFUL,
    ...(tracer && { tracer }),
    ...(uploadId && user === String(getUid()) && { uploadId }),
  };
}

/** A message of an older server. */
export const legacyMessageOf = ({ mid, type, to, from, timestamp, body }: LegacyChatMessage): Message => ({
  id: String(mid),
  type,
  channel: String(to),
  content: (body ?? {}) as MessageContent,
  creationDate: timestamp,
  from: { user: String(from?.uid ?? ''), ...(from?.title && { userName: from.title }) },
  sendState: messageSendState.SUCCESSFUL,
});
