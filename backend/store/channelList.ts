/** Conversations as the pages show them, put together from the stored list, the directory and the messages. */
import {
  type Channel,
  type ChannelListItem,
  type ChannelType,
  type ChannelUser,
  channelProfile,
} from '../../shared/records';
import { getSysConfig } from './config';
import { type Connection, parse } from './connection';
import { findDrafts } from './drafts';
import { findMention, getLatestChannelMessages } from './messageQueries';

/** How many people are in a group's picture. */
const PICTURED = 4;

interface Row {
  id: string;
  type: ChannelType;
  name: string | null;
  title: string | null;
  owner: string | null;
  stick: unknown;
  hide: unknown;
  dnd: unknown;
  silent: unknown;
  admin_invite_only: unknown;
  input: unknown;
  creation_date: string | number | null;
  last_update: string | number | null;
  profile: string | null;
  service_id: string | null;
  unread_count: number | null;
  /** JSON text of the people that `SHOWN` selects. */
  shown: string | null;
}

interface Person extends ChannelUser {
  name_global: string | null;
}

/** Selects the partner of a direct conversation, or of a group the first people whom the directory knows by name. */
const SHOWN = `CASE type
  WHEN 'DIRECT' THEN (SELECT json_array(member) FROM channel_member WHERE channel_id = channel.id AND member <> ?)
  WHEN 'GROUP' THEN (
    SELECT json_group_array(member) FROM (
      SELECT member FROM channel_member AS one JOIN contacts ON contacts.id = member
      WHERE channel_id = channel.id AND contacts.name <> '' ORDER BY one.rowid LIMIT ${PICTURED}
    )
  ) END`;

const timeOf = (date: string | number | null) => (date ? new Date(date).getTime() || 0 : 0);
const isSet = (flag: unknown) => flag === 1;

const toUser = (person?: Person): ChannelUser[] =>
  person ? [{ id: person.id, name: person.name, update_time: person.update_time }] : [];

/** The directory's name counts, since the stored title may be old. */
function describePartner(id: string, partner: Person | undefined, hasDirectory: boolean): Partial<ChannelListItem> {
  if (!partner) return { profile: { id, ...(hasDirectory && { isUnknown: true }) } };
  const name = partner.name ?? '';
  const name_en = partner.name_global || name;
  return { title: name, title_en: name_en, profile: { id, name, name_en, lastUpdate: partner.update_time ?? '' } };
}

/**
 * The conversations that `condition` selects, with hidden ones, and the entry for service accounts where the enterprise
 * has them.
 */
export function listChannels(
  db: Connection,
  userId: string,
  condition = 'true',
  values: unknown[] = [],
): ChannelListItem[] {
  const rows = db.all<Row>(
    `SELECT id, type, name, title, owner, stick, hide, dnd, silent, admin_invite_only, input, creation_date,
       last_update, profile, service_id, unread_count,
       ${SHOWN} AS shown
     FROM channel WHERE (${condition}) AND (type IS NOT 'ServiceNumberList' OR ?)`,
    [userId, ...values, Boolean(getSysConfig(db).EnableServiceChannel)],
  );
  const shown = new Map(rows.map(row => [row.id, JSON.parse(row.shown ?? '[]') as string[]]));
  const people = new Map(
    db
      .all<Person>(
        `WITH wanted AS (SELECT value AS id FROM json_each(?))
         SELECT id, name, name_global, update_time FROM contacts WHERE id IN wanted
         UNION ALL SELECT id, name, name_global, NULL FROM former_contacts WHERE id IN wanted`,
        [[...new Set([...shown.values()].flat())]],
      )
      .map(person => [person.id, person]),
  );
  const hasDirectory = Boolean(db.get('SELECT 1 FROM contacts'));
  const messages = getLatestChannelMessages(db, [...shown.keys()]);
  const drafts = findDrafts(db, [...shown.keys()]);

  return rows.map(row => {
    const isGroup = row.type === 'GROUP';
    const ids = shown.get(row.id) ?? [];
    const [partner] = ids;
    const unreadCount = row.unread_count ?? 0;
    return {
      id: row.id,
      type: row.type,
      name: row.name ?? '',
      title: row.title,
      owner: row.owner ?? undefined,
      serviceId: row.service_id || undefined,
      profile: channelProfile(parse(row.profile)),
      ...(isGroup && { memberUsers: ids.flatMap(id => toUser(people.get(id))) }),
      ...(row.type === 'DIRECT' && partner && describePartner(partner, people.get(partner), hasDirectory)),
      stick: isSet(row.stick),
      hide: isSet(row.hide),
      dnd: isSet(row.dnd),
      silent: isSet(row.silent),
      admin_invite_only: isSet(row.admin_invite_only),
      // Conversations that were stored one by one lack this field. Users can answer in all but these two types.
      input: row.input === null ? !['SERVICE', 'CAST'].includes(row.type) : isSet(row.input),
      creationDate: timeOf(row.creation_date),
      lastUpdate: timeOf(row.last_update) || undefined,
      msg: messages[row.id],
      atMsg: isGroup && unreadCount ? findMention(db, row.id, unreadCount, userId) : undefined,
      unreadCount,
      draftMsg: drafts.get(row.id),
    };
  });
}

const IS_IN_LIST = 'has_left IS NOT 1';
export const findAllChannels = (db: Connection, userId: string) => listChannels(db, userId, IS_IN_LIST);

/** More than a window shows at once. */
const FIRST = 50;

/**
 * The conversations at the top of the list. They can be shown while the rest is still being read. None before the
 * server's list was stored once: pushes may have brought single ones, which lack `input`.
 */
export const findFirstChannels = (db: Connection, userId: string) =>
  listChannels(
    db,
    userId,
    `id IN (
      SELECT id FROM channel WHERE hide IS NOT 1 AND ${IS_IN_LIST} ORDER BY stick IS 1 DESC, ifnull(
        (SELECT max(creation_date) FROM message WHERE message.channel = channel.id),
        iif(typeof(creation_date) = 'text', 1000 * strftime('%s', creation_date), creation_date)
      ) DESC LIMIT ${FIRST}
    ) AND EXISTS (SELECT 1 FROM channel WHERE input IS NOT NULL)`,
  );

export const findChannels = (db: Connection, userId: string, ids: readonly string[]) =>
  listChannels(db, userId, `id IN (SELECT value FROM json_each(?)) AND ${IS_IN_LIST}`, [ids]);

/** A conversation with all its people whom the directory knows. */
export function getChannel(db: Connection, userId: string, id: string): Channel | undefined {
  const [channel] = listChannels(db, userId, 'id = ?', [id]);
  if (!channel) return undefined;
  const people = (table: string) =>
    db
      .all<{ member: string }>(
        `SELECT member FROM ${table} WHERE channel_id = ? AND member IN (SELECT id FROM contacts) ORDER BY rowid`,
        [id],
      )
      .map(({ member }) => member);
  return { ...channel, members: people('channel_member'), administrators: people('channel_administrators') };
}

/** For each group, how many of its people the directory knows. */
export const countMembers = (db: Connection) =>
  Object.fromEntries(
    db
      .all<{ id: string; count: number }>(
        `SELECT channel_id AS id, count(*) AS count FROM channel_member JOIN contacts ON contacts.id = member
         GROUP BY channel_id`,
      )
      .map(({ id, count }) => [id, count]),
  );
