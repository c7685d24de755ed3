import { type Draft, storedDraft } from '../../shared/records';
import { type Connection, parse } from './connection';

export const saveChannelMsgDraft = (db: Connection, channelId: string, draft: Draft) =>
  void db.run('INSERT OR REPLACE INTO draft (channel_id, draft) VALUES (?, ?)', [channelId, draft]);

export const deleteChannelMsgDraft = (db: Connection, channelId: string) =>
  void db.run('DELETE FROM draft WHERE channel_id = ?', [channelId]);

/** The drafts of these conversations, by conversation id. */
export const findDrafts = (db: Connection, ids: readonly string[]) =>
  new Map(
    db
      .all<{ channel_id: string; draft: string }>(
        'SELECT channel_id, draft FROM draft WHERE channel_id IN (SELECT value FROM json_each(?))',
        [ids],
      )
      .map(({ channel_id, draft }) => [channel_id, storedDraft(parse(draft))]),
  );
