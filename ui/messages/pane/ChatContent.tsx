import { Button, Spin } from 'antd';
import { type RefObject, useCallback } from 'react';
import type { ChatFooterView } from '../../composer';
import { DoubleArrowIcon } from '../../icons';
import { useAppDispatch, useAppState } from '../../store';
import { loadMoreMsg, type Side, showMessage } from '../../store/chat/loadMessages';
import { useText } from '../../texts';
import { useOwnText } from '../../widgets/texts';
import { UserWatermark } from '../../widgets/UserWatermark';
import { useMenus } from '../menu/useMenus';
import { MessagePane } from './MessagePane';
import { MessageRow } from './MessageRow';
import { NewsLog } from './NewsLog';
import './ChatContent.css';

/**
 * Shows how many new messages there are below the visible ones. A click leads to the first of them, the next one to the
 * end.
 */
function BottomNotice() {
  const text = useText();
  const dispatch = useAppDispatch();
  const count = useAppState(({ chat }) => chat.belowCount);
  const first = useAppState(({ chat }) => chat.firstUnseenId);
  const isThere = useAppState(({ chat }) => chat.goTo?.id === chat.firstUnseenId);
  if (!count) return null;
  return (
    <button
      type="button"
      className="bottom-notice"
      onClick={() => void dispatch(showMessage(isThere ? undefined : first))}
    >
      <DoubleArrowIcon width={12} height={12} color="--Te01" />
      {text('newMessageCount', { count })}
    </button>
  );
}

/** Shown above the oldest message: older ones are being loaded, or that has failed. */
function OlderState() {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const state = useAppState(({ chat }) => chat.moreMsgLoadState);
  if (state === 'start') return <Spin size="small" />;
  if (state !== 'error') return null;
  return (
    <Button type="link" size="small" onClick={() => void dispatch(loadMoreMsg())}>
      {`${ownText('loadFailed')} · ${text('retry')}`}
    </Button>
  );
}

interface ChatContentProps {
  id: string;
  title: string;
  /** Where replies are written. */
  composer?: RefObject<ChatFooterView | null>;
}

/** The messages of the open conversation. */
export function ChatContent({ id, title, composer }: ChatContentProps) {
  const dispatch = useAppDispatch();
  const menus = useMenus(composer);
  const msgList = useAppState(({ chat }) => chat.msgList);
  const goTo = useAppState(({ chat }) => chat.goTo);
  const hasOldest = useAppState(({ chat }) => chat.hasOldest);
  const hasNewer = useAppState(({ chat }) => chat.hasNewer) ?? false;
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableChatWatermark));

  const load = useCallback((side: Side) => void dispatch(loadMoreMsg(side)), [dispatch]);
  const look = useCallback(
    (isEndNear: boolean, isAtEnd: boolean) =>
      dispatch((dispatch, getState) => {
        const { isNearEnd, belowCount } = getState().chat;
        if (isNearEnd !== isEndNear) dispatch({ type: 'SCROLL_CHAT', isNearEnd: isEndNear });
        if (isAtEnd && belowCount) dispatch({ type: 'HIDE_BOTTOM_NOTICE' });
      }),
    [dispatch],
  );
  return (
    <div className="chat-content" {...menus}>
      <UserWatermark isDisplay={isMarked} style={{ height: '100%' }}>
        <MessagePane
          key={id}
          label={title}
          msgList={msgList}
          goTo={goTo}
          hasOlder={!hasOldest}
          olderState={<OlderState />}
          hasNewer={hasNewer}
          Row={MessageRow}
          load={load}
          onEnd={() => void dispatch(showMessage())}
          onLook={look}
        />
      </UserWatermark>
      <BottomNotice />
      <NewsLog key={id} channel={id} msgList={msgList} />
    </div>
  );
}
