/*
 * Shows the conversations with hits as one flat list of rows and puts the messages of each
 * expanded one below it. Two states drive this: the set of expanded ids, and a record that has per
 * id an array of messages, "failed", or nothing while the first load runs. Toggling changes the
 * set and may start a load, the load fills the record, and the render reads both. Collapsing keeps
 * the loaded messages.
 */
import { type Ref, useEffect, useState } from 'react';
import type { Message } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import type { ChannelMsgCount } from '../../store/chat/search';
import { useText } from '../../texts';
import { useOwnText } from '../texts';
import { HitList, type Walk } from './HitList';
import type { Hit, Row } from './hits';

/** How many messages are loaded at once. */
const PAGE = 1000;
/**
 * True for 1000 or 2000 messages, false for 0 or 1400. PAGE isn't sent with the query, so it must
 * match the number that the query returns at most.
 */
export const mayHaveMore = ({ length }: readonly Message[]) => length > 0 && length % PAGE === 0;

/**
 * A conversation's messages that contain the keyword, the newest first. `before` has the messages that are already
 * loaded; older ones are added.
 */
export async function findHits(keyword: string, channel: string, before: readonly Message[] = []) {
  const page = await database.query('findMsgsByChannelAndKeyword', {
    keyword,
    cid: channel,
    cursor: before.at(-1)?.id,
  });
  // A page comes oldest first and is reversed, so the last item is the oldest one loaded and its
  // id serves as the next cursor.
  return [...before, ...page.reverse()];
}

interface SearchMessageResultsProps {
  channelMsgs: readonly ChannelMsgCount[];
  keyword: string;
  /** The conversation whose messages are shown first. */
  defaultSelected?: string;
  walk: Ref<Walk>;
  /** Opens a message or a conversation. */
  onOpen(hit: Hit): void;
}

/** The conversations with results. Each can be expanded to show its messages. */
export function SearchMessageResults(props: SearchMessageResultsProps) {
  const { channelMsgs, keyword, defaultSelected, walk, onOpen } = props;
  const text = useText();
  const ownText = useOwnText();
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set());
  const [messages, setMessages] = useState<Readonly<Record<string, readonly Message[] | 'failed' | undefined>>>({});

  const load = async (id: string, before?: readonly Message[]) => {
    // Updates from the latest record, so that loads of several conversations don't overwrite each
    // other.
    const show = (found?: readonly Message[] | 'failed') => setMessages(before => ({ ...before, [id]: found }));
    // Only a first load or a retry clears the entry; while older messages load, the present ones
    // stay visible.
    if (!before) show();
    try {
      show(await findHits(keyword, id, before));
    } catch (error) {
      logger.error('全局搜索-消息展开收起报错-------', error);
      show('failed');
    }
  };
  const toggle = (id: string) => {
    const others = new Set(expanded);
    if (!others.delete(id)) {
      others.add(id);
      // An array, even an empty one, is not loaded again, whereas expanding after a failure tries
      // anew.
      if (!Array.isArray(messages[id])) void load(id);
    }
    setExpanded(others);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, where the search was handed over with it
  useEffect(() => {
    if (defaultSelected) toggle(defaultSelected);
  }, []);

  const rowsBelow = (id: string): Row[] => {
    const found = messages[id];
    if (!found) return [{ key: `${id}-loading`, line: ownText('loading') }];
    if (found === 'failed')
      return [{ key: `${id}-failed`, line: text('loadFailedRetry'), onPress: () => void load(id) }];
    const rows: Row[] = found.map(item => ({ key: `message_${item.id}`, hit: { kind: 'message', item } }));
    if (mayHaveMore(found))
      rows.push({ key: `${id}-more`, line: ownText('earlier'), onPress: () => void load(id, found) });
    return rows;
  };
  const rows = channelMsgs.flatMap((item): Row[] => {
    const isExpanded = expanded.has(item.id);
    const hit: Hit = { kind: 'channelMsgs', item };
    return [{ key: `channelMsgs_${item.id}`, hit, isExpanded }, ...(isExpanded ? rowsBelow(item.id) : [])];
  });
  return (
    <HitList
      rows={rows}
      keyword={keyword}
      isOneKind
      walk={walk}
      defaultSelected={defaultSelected && `channelMsgs_${defaultSelected}`}
      onChoose={hit => (hit.kind === 'channelMsgs' ? toggle(hit.item.id) : onOpen(hit))}
      onEnter={onOpen}
    />
  );
}
