import { type ChatMessage, type MessageSendState, type MessageStates, messageSendState } from '../../shared/records';
import { log } from '../log';
import { type Connection, deleteByIds } from './connection';
import { findContactsByIds } from './contacts';
import { saveMsgLocalPath } from './localFiles';

/** Key that mentions everybody. */
const ALL_MEMBERS = '10';
const TEXT_TYPES = ['text/plain', 'comment/text-plain'];

// A message that comes again replaces the whole row, marks included, and keeps its place in the table.
const COLUMNS = [
  'id',
  'version',
  'type',
  'from_user',
  'from_enterprise',
  'channel',
  'is_recalled',
  'recalled_user',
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
const SAVE = `INSERT INTO message (${COLUMNS}) VALUES (${COLUMNS.map(() => '?')})
  ON CONFLICT (id) DO UPDATE SET ${COLUMNS.slice(1).map(column => `${column} = excluded.${column}`)}`;

/** Names by user id, for all mentions in the messages. */
function findNames(db: Connection, messages: ChatMessage[]) {
  const ids = new Set(messages.flatMap(({ content }) => Object.values(content?.mentions ?? {}).map(String)));
  return new Map(findContactsByIds(db, [...ids]).map(({ id, name }) => [id, name]));
}

/** The text with names in place of the keys behind its at signs; the same digits elsewhere stay as they are. */
function displayText({ type, content }: ChatMessage, names: Map<string, string | null>) {
  if (!TEXT_TYPES.includes(type)) return null;
  const { text, mentions = {} } = content;
  const keys = Object.keys(mentions).map(key => key.replace(/\W/g, '\\$&'));
  if (!keys.length) return text;
  return text?.replace(new RegExp(`@(${keys.join('|')})(?!\\w)`, 'g'), (mention, key: string) => {
    const name = key === ALL_MEMBERS ? '全部成员' : names.get(String(mentions[key]));
    return name ? `@${name}` : mention;
  });
}

function saveRow(db: Connection, message: ChatMessage, names: Map<string, string | null>) {
  const { id, content, from } = message;
  const creationDate = new Date(message.creationDate).getTime();
  if (!content || Number.isNaN(creationDate)) throw new Error(`message ${id} lacks its content or date`);
  db.run(SAVE, [
    id,
    message.message,
    message.type,
    from?.user,
    from?.enterprise,
    message.channel,
    0,
    null,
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

/**
 * The page keeps a message that it sends under a temporary id, its upload id. The confirmed message takes its place, and
 * when that came first, a late report on the temporary one is not stored beside it.
 */
function isConfirmed(db: Connection, { id, channel, content, uploadId = content?.uploadId }: ChatMessage) {
  if (!id || uploadId !== id) return false;
  const newest = 'SELECT id, content FROM message WHERE channel = ? ORDER BY creation_date DESC LIMIT 100';
  return db
    .all<{ id: string; content: string }>(newest, [channel])
    .some(stored => stored.id !== id && stored.content.includes(id) && JSON.parse(stored.content).uploadId === id);
}

export function saveMessage(db: Connection, message: ChatMessage) {
  if (isConfirmed(db, message)) return;
  const { id, content, localPath } = message;
  if (content?.uploadId) deleteByIds(db, 'message', [content.uploadId]);
  saveRow(db, message, findNames(db, [message]));
  if (localPath?.trim()) saveMsgLocalPath(db, id, localPath);
}

/** Stores all that can be stored, in one transaction, and fails afterwards when that was not all. */
export function bulkSaveMessage(db: Connection, messages: ChatMessage[]) {
  let failed: unknown;
  db.transaction(() => {
    const names = findNames(db, messages);
    const texts = messages.filter(({ type }) => TEXT_TYPES.includes(type));
    deleteByIds(
      db,
      'message',
      texts.flatMap(({ content }) => content?.uploadId || []),
    );
    for (const message of messages) {
      try {
        saveRow(db, message, names);
        if (message.states) saveStates(db, message.id, message.channel, message.states);
      } catch (error) {
        if (!db.isInTransaction) throw error;
        log.error('a message of the list is not stored', error);
        failed = error;
      }
    }
  });
  if (failed) throw failed;
}

export function recallMessage(db: Connection, id: string, userId?: string | number, userName = '') {
  db.run('UPDATE message SET is_recalled = 1, recalled_user = ?, display = ? WHERE id = ?', [
    userId,
    `${userName}撤回了一条消息`,
    id,
  ]);
}

export function changeMsgState(db: Connection, id: string, state: MessageSendState) {
  db.run('UPDATE message SET send_state = ? WHERE id = ?', [state, id]);
}

export function saveMsgProgress(db: Connection, id: string, progress: string | number) {
  db.run('UPDATE message SET progress = ? WHERE id = ?', [progress, id]);
}

/** Paths, covers and read states of deleted messages stay. */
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

/** Whoever has received or read a message stays in its lists; the people that it was sent to are replaced. */
export function updateMessageReadStatusExt(db: Connection, id: string, channelId: string, states?: MessageStates) {
  const row = db.get<{ states: string | null }>('SELECT states FROM message_read_status_ext WHERE msg_id = ?', [id]);
  if (!row) return saveStates(db, id, channelId, states);
  if (!states) return;
  const merged: MessageStates = JSON.parse(row.states || '{}');
  if (states.sent?.length) merged.sent = [...new Set(states.sent)];
  for (const list of ['delivered', 'read'] as const) {
    const people = new Set([...(merged[list] ?? []), ...(states[list] ?? [])]);
    if (people.size) merged[list] = [...people];
  }
  db.run('UPDATE message_read_status_ext SET states = ? WHERE msg_id = ?', [merged, id]);
}
