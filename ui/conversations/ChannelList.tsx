import { type KeyboardEvent, useEffect, useMemo, useRef } from 'react';
import {
  type ScrollSeekConfiguration,
  type ScrollSeekPlaceholderProps,
  Virtuoso,
  type VirtuosoHandle,
} from 'react-virtuoso';
import { openDialog } from '../services/dialogs';
import { eventBus } from '../services/eventBus';
import { useSession } from '../services/session';
import { useAppDispatch, useAppState } from '../store';
import { initChannelList } from '../store/chat/loadChannels';
import { isListed } from '../store/chat/unread';
import { useText } from '../texts';
import { ListFaces } from '../widgets/ListFaces';
import { walkRows } from '../widgets/walkButtons';
import { ChannelRow } from './ChannelRow';
import { useOwnText } from './texts';
import { useHeldOrder } from './useHeldOrder';
import './ChannelList.css';

const ROW_HEIGHT = 68;

/**
 * When the list scrolls too fast to read, rows are drawn as outlines until it slows down. The unit is pixels in a tenth
 * of a second.
 */
const flight: ScrollSeekConfiguration = {
  enter: speed => Math.abs(speed) > 2000,
  exit: speed => Math.abs(speed) < 200,
};
const parts = {
  ScrollSeekPlaceholder: ({ height }: ScrollSeekPlaceholderProps) => (
    <div className="channel-row-outline" style={{ height }} />
  ),
};

/** The user's conversations except hidden ones: pinned ones first, then by their newest message. */
export function ChannelList() {
  const text = useOwnText();
  const shared = useText();
  const hasPeople = useSession(({ config }) => Boolean(config.enable_contacts));
  const dispatch = useAppDispatch();
  const state = useAppState(state => state.chat.channelListState);
  const isDiskFull = useAppState(state => state.chat.channelListErrorCode === 'disk_full');
  const isLoaded = useAppState(state => state.chat.isListLoaded);
  const channels = useAppState(state => state.chat.channelList);
  const hasNoNamesYet = useAppState(state => state.contacts.initState === 'start');
  const focused = useAppState(state => state.chat.focusChannel);
  const { items, ...holdOrder } = useHeldOrder(useMemo(() => channels.filter(isListed), [channels]));
  const list = useRef<VirtuosoHandle>(null);
  const shown = useRef(items);
  shown.current = items;

  useEffect(() => {
    const index = shown.current.findIndex(({ id }) => id === focused?.id);
    if (index >= 0) list.current?.scrollIntoView({ index });
  }, [focused]);

  useEffect(() => {
    let last = -1;
    return eventBus.addListener('scrollToNextUnread', () => {
      const unread = shown.current.flatMap(({ unreadCount }, index) => (unreadCount ? index : []));
      last = unread.find(index => index > last) ?? unread[0] ?? 0;
      list.current?.scrollToIndex({ index: last });
    });
  }, []);

  /**
   * Tab skips the rows, since there may be thousands. The arrow keys move to them, beginning with the first visible
   * one.
   */
  const moveFocus = (event: KeyboardEvent<HTMLElement>) => {
    walkRows(event, '.channel-row');
    if (event.defaultPrevented) holdOrder.onPointerMove(); // keeps the order while the user moves through the list by keys
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the rows are buttons; arrows lead from one to the next
    <div className="channel-list" aria-busy={hasNoNamesYet} onKeyDown={moveFocus} {...holdOrder}>
      <ListFaces
        state={state}
        isEmpty={!isLoaded || !items.length}
        emptyText={text('noConversations')}
        emptyAction={hasPeople ? { text: shared('newChat'), run: () => void openDialog('createChat', {}) } : undefined}
        failedText={isDiskFull ? text('diskFull') : undefined}
        onRetry={() => void dispatch(initChannelList())}
        height={ROW_HEIGHT}
      >
        <Virtuoso
          ref={list}
          aria-label={text('conversations')}
          data={items}
          fixedItemHeight={ROW_HEIGHT}
          increaseViewportBy={10 * ROW_HEIGHT}
          scrollSeekConfiguration={flight}
          components={parts}
          computeItemKey={(_, { id }) => id}
          itemContent={(_, channel) => <ChannelRow channel={channel} />}
        />
      </ListFaces>
    </div>
  );
}
