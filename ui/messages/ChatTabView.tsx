import { useEffect } from 'react';
import { Master } from '../conversations';
import { logger } from '../services/logger';
import { useAppDispatch, useAppState } from '../store';
import { sendLeftOver } from '../store/chat/sendMsg';
import { useText } from '../texts';
import { UserWatermark } from '../widgets/UserWatermark';
import { Chat_v1 } from './Chat_v1';
import { NetworkBanner } from './NetworkBanner';
import './ChatTabView.css';

function NothingOpen() {
  const text = useText();
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableChatWatermark));
  return (
    <div className="chat-view">
      <NetworkBanner />
      <UserWatermark isDisplay={isMarked} style={{ flex: 1 }}>
        <p className="chat-nothing-open">{text('comeon_today')}</p>
      </UserWatermark>
    </div>
  );
}

/** The conversations, and the open one. */
export function ChatTabView() {
  const dispatch = useAppDispatch();
  const channel = useAppState(({ chat }) => chat.activeChannel);
  useEffect(() => void dispatch(sendLeftOver()).catch(error => logger.error('sendLeftOver', error)), [dispatch]);
  return (
    <div className="chat-tab">
      <Master />
      {channel ? <Chat_v1 channel={channel} /> : <NothingOpen />}
    </div>
  );
}
