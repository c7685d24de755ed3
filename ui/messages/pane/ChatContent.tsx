import { useCallback } from 'react';
import { useAppDispatch, useAppState } from '../../store';
import { loadMoreMsg, type Side, showMessage } from '../../store/chat/loadMessages';
import { useText } from '../../texts';
import { UserWatermark } from '../../widgets/UserWatermark';
import { MessagePane } from './MessagePane';
import { MessageRow } from './MessageRow';
import './ChatContent.css';

/** How many messages have come below what one reads; leads to the first of them, and then to the end. */
function BottomNotice() {
  const text = useText();
  const dispatch = useAppDispatch();
  const count = useAppState(({ chat }) => chat.bottomNoticeNum);
  const first = useAppState(({ chat }) => chat.firstUnseenId);
  const isThere = useAppState(({ chat }) => chat.goTo?.id === chat.firstUnseenId);
  if (!count) return null;
  return (
    <button
      type="button"
      className="bottom-notice"
      onClick={() => void dispatch(showMessage(isThere ? undefined : first))}
    >
      {text('bottom_notice_num', { count })}
    </button>
  );
}

/** The messages of the open conversation. */
export function ChatContent({ id, title }: { id: string; title: string }) {
  const dispatch = useAppDispatch();
  const msgList = useAppState(({ chat }) => chat.msgList);
  const goTo = useAppState(({ chat }) => chat.goTo);
  const isTheEnd = useAppState(({ chat }) => chat.isTheEnd);
  const hasNewer = useAppState(({ chat }) => chat.hasNewer) ?? false;
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableChatWatermark));

  const load = useCallback((side: Side) => void dispatch(loadMoreMsg(side)), [dispatch]);
  const look = useCallback(
    (isEndNear: boolean, isAtEnd: boolean) =>
      dispatch((dispatch, getState) => {
        const { contentScreenBottom, bottomNoticeNum } = getState().chat;
        if (contentScreenBottom !== isEndNear)
          dispatch({ type: 'REFRESH_CHAT_SCROLL', contentScreenBottom: isEndNear });
        if (isAtEnd && bottomNoticeNum) dispatch({ type: 'HIDE_BOTTOM_NOTICE' });
      }),
    [dispatch],
  );
  return (
    <div className="chat-content">
      <UserWatermark isDisplay={isMarked} style={{ height: '100%' }}>
        <MessagePane
          key={id}
          label={title}
          msgList={msgList}
          goTo={goTo}
          hasOlder={!isTheEnd}
          hasNewer={hasNewer}
          Row={MessageRow}
          load={load}
          onEnd={() => void dispatch(showMessage())}
          onLook={look}
        />
      </UserWatermark>
      <BottomNotice />
    </div>
  );
}
