import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { ServiceAccounts } from '../composer';
import { ConversationColumn } from '../conversations';
import { logger } from '../services/logger';
import { getInitContactsDBLastTime } from '../services/session';
import { isOlderThan } from '../services/utils/dates';
import { type ActiveChannel, useAppDispatch, useAppState, type Work } from '../store';
import { initChannelList } from '../store/chat/loadChannels';
import { sendLeftOver } from '../store/chat/sendMsg';
import { isServiceChannel } from '../store/chat/unread';
import { initContactsDB } from '../store/contactsActions';
import { useText } from '../texts';
import { EmptyPicture } from '../widgets/EmptyPicture';
import { UserWatermark } from '../widgets/UserWatermark';
import { ChatView } from './ChatView';
import { burnLeftOver } from './cards';
import { NetworkBanner } from './NetworkBanner';
import './ChatTabView.css';

function NothingOpen() {
  const text = useText();
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableChatWatermark));
  return (
    <div className="chat-view">
      <NetworkBanner />
      <UserWatermark isDisplay={isMarked} style={{ display: 'flex', flex: 1 }}>
        <div className="chat-nothing-open">
          <EmptyPicture name="chat" />
          {text('haveGreatDay')}
        </div>
      </UserWatermark>
    </div>
  );
}

function Opened({ channel }: { channel?: ActiveChannel | null }) {
  if (!channel) return <NothingOpen />;
  const isAccountList = channel.type === 'ServiceNumberList';
  return (
    <>
      {/* Stays behind an account's conversation, so that it is unchanged when the user goes back. */}
      {(isAccountList || isServiceChannel(channel)) && (
        <div className="chat-services" hidden={!isAccountList}>
          <ServiceAccounts />
        </div>
      )}
      {!isAccountList && <ChatView channel={channel} />}
    </>
  );
}

/** An older directory is synchronised again when the user comes back to the window. */
const DIRECTORY_AGE_MS = 2 * 3600_000;

/** When the user comes back to the window: repeats what has failed. */
const refreshOnReturn = (): Work<void> => (dispatch, getState) => {
  const { contacts, link, chat } = getState();
  logger.warn('mainWindowBack');
  if (!navigator.onLine) return;
  const isOld = isOlderThan(DIRECTORY_AGE_MS, getInitContactsDBLastTime());
  if (isOld || contacts.initState === 'error') void dispatch(initContactsDB());
  if (link.socketStatus === 'connected' && chat.channelListState === 'error') void dispatch(initChannelList());
};

/** The list of conversations and the open conversation. */
export function ChatTabView() {
  const dispatch = useAppDispatch();
  const channel = useAppState(({ chat }) => chat.activeChannel);
  useEffect(() => void dispatch(sendLeftOver()).catch(error => logger.error('sendLeftOver', error)), [dispatch]);
  useEffect(burnLeftOver, []);
  useEffect(() => desktop.on('mainWindowBack', () => dispatch(refreshOnReturn())), [dispatch]);
  return (
    <div className="chat-tab">
      <ConversationColumn />
      <Opened channel={channel} />
    </div>
  );
}
