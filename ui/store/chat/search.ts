import type { ChannelListItem, ContactHit, Department, LightApplicationRow, Message } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import { alike, ContactsService } from '../../services/people';
import type { Work } from '..';

/** A conversation with messages that hold the keyword. */
export type ChannelMsgCount = Omit<ChannelListItem, 'msg'> & {
  count: number;
  /** The message itself where it is the only one. */
  msg?: Pick<Message, 'id' | 'channel' | 'display'>;
};

/** What can be found, by the kinds of the results. */
export interface Findings {
  /** With the departments above each, from the company down. */
  contacts: ContactHit & { fullPathDep: readonly Department[]; hasNamesake: boolean };
  groupChats: ChannelListItem & { memberCount: number };
  channelMsgs: ChannelMsgCount;
  allFileMsgs: Message;
  apps: LightApplicationRow;
  utility: ChannelListItem;
}
export type FoundKind = keyof Findings;

/** What was found so far; a kind that isn't there is still being searched, or wasn't asked for. */
export type SearchAllResult = { readonly [Kind in FoundKind]?: readonly Findings[Kind][] } & {
  keyword: string;
  /** "error" where one of the kinds couldn't be searched. */
  state: 'start' | 'success' | 'error';
};

type Channels = ReadonlyMap<string, ChannelListItem>;
type Source<Kind extends FoundKind> = (
  keyword: string,
  channels: Channels,
) => Promise<Findings[Kind][] | null | undefined>;

/**
 * How each kind is searched in the local database. Only conversations of the list count, since no others can be opened.
 */
const sources: { readonly [Kind in FoundKind]: Source<Kind> } = {
  async contacts(keyword) {
    const people = (await ContactsService.find(keyword)) ?? [];
    const namesakes = new Set(alike(people, ({ name }) => name ?? ''));
    return Promise.all(
      people.map(async person => ({
        ...person,
        fullPathDep: await ContactsService.findFullPathDepts(person.org_id),
        hasNamesake: namesakes.has(person),
      })),
    );
  },
  async groupChats(keyword, channels) {
    const groups = (await database.query('findGroupChannel', { keyword })) ?? [];
    return groups.flatMap(({ id, memberCount }) => {
      const channel = channels.get(id);
      return channel ? { ...channel, memberCount } : [];
    });
  },
  utility: keyword => database.query('findUtilityChannel', { keyword }),
  apps: keyword => database.query('getAppByKeyword', { keyword }),
  async channelMsgs(keyword, channels) {
    const counts = await database.query('findChannelMsgCountByKeyword', { keyword });
    return counts.flatMap(({ channel: id, count, msg_id, msg_display }) => {
      const channel = channels.get(id);
      if (!channel) return [];
      const msg = msg_id ? { id: msg_id, channel: id, display: msg_display ?? '' } : undefined;
      return { ...channel, count, msg };
    });
  },
  async allFileMsgs(keyword, channels) {
    const files = await database.query('findAllChannelMsgsWithKeywordAndType', { keyword, type: 'file/regular-file' });
    return files.filter(({ channel }) => channels.has(channel));
  },
};

const inOrder = Object.keys(sources) as FoundKind[];

/** What comes within this time is shown in one piece. */
const MOMENT_MS = 250;

/**
 * Searches these kinds one after the other, and tells everything together or, if it takes longer, kind by kind. The
 * database answers queries in turn: asked for all at once, it would also work through a search that nobody wants any
 * more.
 */
export const searchAll =
  (keyword: string, kinds: readonly FoundKind[], wanted: AbortSignal, tell: (found: SearchAllResult) => void): Work =>
  async (_, getState) => {
    const channels = new Map(getState().chat.channelList.map(channel => [channel.id, channel]));
    const startedAt = performance.now();
    let found: SearchAllResult = { keyword, state: 'start' };
    let state: SearchAllResult['state'] = 'success';
    const timer = setTimeout(() => wanted.aborted || tell(found), MOMENT_MS);
    for (const kind of inOrder.filter(kind => kinds.includes(kind))) {
      try {
        found = { ...found, [kind]: (await sources[kind](keyword, channels)) ?? [] };
      } catch (error) {
        logger.error('searchAll', kind, error);
        state = 'error';
      }
      if (wanted.aborted) break;
      if (performance.now() - startedAt > MOMENT_MS) tell(found);
    }
    clearTimeout(timer);
    if (!wanted.aborted) tell({ ...found, state });
  };
