import { forgetOldest } from '../../shared/forgetOldest';
import {
  type Message,
  type MessageSendState,
  type MessageStates,
  messageSendState,
  messageStates,
  readContent,
  toMessages,
  withNames,
} from '../../shared/records';
import { log } from '../log';
import { type Connection, parse } from './connection';
import { findContactsByIds } from './contacts';
import { saveMsgLocalPath } from './localFiles';
import { earlyRecalls, isInNumber, type Place, since } from './since';

const TEXT_TYPES = ['text/plain', 'comment/text-plain'];
const { SENDING, UPLOADING, UPLOAD_ERR, SEND_ERR } = messageSendState;
const UNCONFIRMED = [SENDING, UPLOADING, UPLOAD_ERR, SEND_ERR].map(state => `'${state}'`).join();

const COLUMNS = [
  'id',
  'version',
  'type',
  'from_user',
  'from_enterprise',
  'channel',
  'progress',
  'send_state',
  'creation_date',
  'display',
  'content',
  'content_name',
  'content_title',
  'content_subtitle',
  'content_messagetype',
];
// A message that comes again is updated in place. It stays recalled, since the copy may be older than the recall, and as
// old as it is: one that is dated ahead gets the time at which it comes.
const SAVE = `INSERT INTO message (${COLUMNS}) VALUES (${COLUMNS.map(() => '?')})
  ON CONFLICT (id) DO UPDATE SET ${COLUMNS.slice(1).map(column => `${column} = excluded.${column}`)}`
  .replace('excluded.display', 'iif(is_recalled IS 1, display, excluded.display)')
  .replace(
    'excluded.creation_date',
    "iif(send_state = 'msg_successful', min(creation_date, excluded.creation_date), excluded.creation_date)",
  );

/** The names of everybody whom the messages mention, by user id. */
function findNames(db: Connection, messages: Pick<Message, 'content'>[]) {
  const ids = new Set(messages.flatMap(({ content }) => Object.values(content?.mentions ?? {}).map(String)));
  return new Map(findContactsByIds(db, [...ids]).map(({ id, name }) => [id, name]));
}

/** The message's text with the names of mentioned people filled in. */
function displayText(
  { type, content: { text, mentions } }: Pick<Message, 'type' | 'content'>,
  names: Map<string, string | null>,
) {
  if (!TEXT_TYPES.includes(type) || typeof text !== 'string') return null;
  return withNames(text, mentions, '全部成员', id => names.get(id) || undefined);
}

/** Fills in the names of mentioned people who weren't in the directory when the message was stored. */
export function nameMentions(db: Connection) {
  const messages = db
    .all<{ id: string; type: string; display: string; content: string }>(
      `SELECT id, type, display, content FROM message WHERE display GLOB '*@[0-9]*' AND is_recalled IS NOT 1 AND json_valid(content)`,
    )
    .map(({ content, ...row }) => ({ ...row, ...readContent(row.type, parse(content)) }));
  const names = findNames(db, messages);
  for (const message of messages) {
    const display = displayText(message, names);
    if (display !== message.display) db.run('UPDATE message SET display = ? WHERE id = ?', [display, message.id]);
  }
}

/** Stores a message. It replaces the preview that the page has stored under the upload id while it was being sent. */
function saveRow(db: Connection, message: Message, names: Map<string, string | null>) {
  const { id, channel, content, from, creationDate, uploadId } = message;
  if (!content || !Number.isFinite(creationDate)) throw new Error(`message ${id} lacks its content or date`);
  if (uploadId && uploadId !== id)
    db.run(`DELETE FROM message WHERE id = ? AND channel = ? AND send_state IN (${UNCONFIRMED})`, [uploadId, channel]);
  db.run(SAVE, [
    id,
    '1.0',
    message.type,
    from?.user,
    from?.enterprise,
    channel,
    null,
    message.sendState || messageSendState.SUCCESSFUL,
    creationDate,
    displayText(message, names),
    JSON.stringify(content),
    content.name,
    content.title,
    content.subtitle,
    content.messageType,
  ]);
}

/** Whether the sent message is already stored. Its preview may be reported later, and isn't stored beside it. */
function isConfirmed(db: Connection, { id, channel, uploadId }: Message) {
  if (!id || uploadId !== id) return false;
  const newest = 'SELECT id, content FROM message WHERE channel = ? ORDER BY creation_date DESC LIMIT 100';
  return db
    .all<{ id: string; content: string }>(newest, [channel])
    .some(
      stored =>
        stored.id !== id &&
        stored.content.includes(id) &&
        readContent('', parse(stored.content)).content.uploadId === id,
    );
}

export function saveMessage(db: Connection, message: Message) {
  if (isConfirmed(db, message)) return;
  saveRow(db, message, findNames(db, [message]));
  const { id, from, recall } = message;
  if (recall) recallMessage(db, from.user, id, recall.from.id, recall.from.name);
  if (message.localPath?.trim()) saveMsgLocalPath(db, message.id, message.localPath);
}

const isCountable = ({ from, type }: Message, ownId: string) => from.user !== ownId && type !== 'text/system';
const COUNT = 'UPDATE channel SET unread_count = ifnull(unread_count, 0) + 1 WHERE id = ?';

/** Stores a message that the chat server has pushed. It is unread, unless it was counted when it was fetched. */
export function receiveMessage(db: Connection, message: Message, ownId: string) {
  saveMessage(db, message);
  if (isCountable(message, ownId))
    db.run(`${COUNT} AND ifnull(counted_up_to, 0) < ?`, [message.channel, message.creationDate]);
}

/** Counts fetched messages that are newer than the last count: their pushes may come later, or never. */
function countFetched(db: Connection, messages: Message[], ownId: string) {
  const channels = [...new Set(messages.map(({ channel }) => channel))];
  const counted = new Map(
    db
      .all<{ id: string; time: number }>(
        `SELECT id, counted_up_to AS time FROM channel
         WHERE counted_up_to IS NOT NULL AND id IN (SELECT value FROM json_each(?))`,
        [channels],
      )
      .map(({ id, time }) => [id, time]),
  );
  for (const message of messages) {
    const { id, channel, creationDate } = message;
    if (creationDate <= (counted.get(channel) ?? Number.POSITIVE_INFINITY)) continue;
    const isKnown = db.get('SELECT 1 FROM message WHERE id = ?', [id]);
    if (!isKnown && isCountable(message, ownId)) db.run(COUNT, [channel]);
    db.run('UPDATE channel SET counted_up_to = max(counted_up_to, ?) WHERE id = ?', [creationDate, channel]);
  }
}

/** Stores messages in the chat server's form, and leaves out what can't be read as one. */
export function saveMessages(db: Connection, said: readonly unknown[], ownId: string) {
  const messages = toMessages(said, ownId, error =>
    log.error('The chat server gave something else than a message:', error),
  );
  const names = findNames(db, messages);
  countFetched(db, messages, ownId);
  for (const message of messages) {
    saveRow(db, message, names);
    if (message.states) saveStates(db, message.id, message.channel, message.states);
    const recall = earlyRecalls.get(message.id);
    if (recall) recallMessage(db, ownId, message.id, recall.userId, recall.userName, recall.isOld);
  }
}

/** The time up to which a conversation's messages are counted after the server, or we, have counted all of them. */
export const ALL_COUNTED = `counted_up_to = (
  SELECT creation_date FROM message
  WHERE channel = channel.id AND type <> 'text/system' AND send_state = 'msg_successful'
  ORDER BY creation_date DESC LIMIT 1)`;
/** Messages that count as long as the user hasn't read them: what others have written and not taken back. */
export const COUNTS = `type <> 'text/system' AND is_recalled IS NOT 1 AND from_user IS NOT ?`;
/**
 * Reduces the unread count by one if the message is among the unread ones: fewer of them have come after it than are
 * unread.
 */
const UNCOUNT = `UPDATE channel SET unread_count = unread_count - 1
  WHERE id = ? AND unread_count > (
    SELECT count(*) FROM message WHERE channel = channel.id AND ${COUNTS} AND creation_date > ?)`;

export function uncount(db: Connection, ownId: string, message: Place) {
  if (isInNumber(message)) db.run(UNCOUNT, [message.channel, ownId, message.time]);
}

const MOST_EARLY_RECALLS = 1000;

/** What stands in place of a recalled message, behind the name of who recalled it. */
export const RECALLED = '撤回了一条消息';

/**
 * `ownId` is the signed-in user, `userId` who has taken the message back. `isOld`: that was before the link was open, and
 * the unread number that is fetched with each link lacks it.
 */
export function recallMessage(
  db: Connection,
  ownId: string,
  id: string,
  userId?: string | number,
  userName = '',
  isOld = false,
) {
  if (!db.get('SELECT 1 FROM message WHERE id = ?', [id])) {
    forgetOldest(earlyRecalls.set(id, { userId, userName, isOld }), MOST_EARLY_RECALLS);
    return;
  }
  const place = `SELECT id, channel, creation_date AS time FROM message WHERE id = ? AND ${COUNTS}`;
  const message = db.get<Place>(place, [id, ownId]);
  if (message && !isOld) {
    uncount(db, ownId, message);
    since.recalled.set(id, message);
  }
  db.run('UPDATE message SET is_recalled = 1, recalled_user = ?, display = ? WHERE id = ?', [
    userId,
    userName + RECALLED,
    id,
  ]);
}

export function changeMsgState(db: Connection, id: string, state: MessageSendState) {
  db.run('UPDATE message SET send_state = ? WHERE id = ?', [state, id]);
}

export function saveMsgProgress(db: Connection, id: string, progress: string | number) {
  db.run('UPDATE message SET progress = ? WHERE id = ?', [progress, id]);
}

/** The local path, cover and read states of the message are kept. */
export function deleteMessage(db: Connection, id: string) {
  db.run('DELETE FROM message WHERE id = ?', [id]);
}

export function deleteChannelMessages(db: Connection, channelId: string) {
  db.run('DELETE FROM message WHERE channel = ?', [channelId]);
}

function saveStates(db: Connection, id: string, channelId: string, states?: MessageStates) {
  db.run('INSERT OR REPLACE INTO message_read_status_ext (msg_id, channel_id, states) VALUES (?, ?, ?)', [
    id,
    channelId,
    states,
  ]);
}

/** People who have received or read the message stay in these lists. The list of those it was sent to is replaced. */
export function saveMessageStates(db: Connection, id: string, channelId: string, states?: MessageStates) {
  const row = db.get<{ states: string | null }>('SELECT states FROM message_read_status_ext WHERE msg_id = ?', [id]);
  if (!row) return saveStates(db, id, channelId, states);
  if (!states) return;
  const merged: MessageStates = messageStates(parse(row.states)) ?? {};
  if (states.sent?.length) merged.sent = [...new Set(states.sent)];
  for (const list of ['delivered', 'read'] as const) {
    const people = new Set([...(merged[list] ?? []), ...(states[list] ?? [])]);
    if (people.size) merged[list] = [...people];
  }
  db.run('UPDATE message_read_status_ext SET states = ? WHERE msg_id = ?', [merged, id]);
}
