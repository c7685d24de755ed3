import { Spin } from 'antd';
import { useEffect, useState } from 'react';
import { useAppDispatch, useAppState } from '../store';
import { initChannelList } from '../store/chat/loadChannels';
import { initContactsDB } from '../store/contactsActions';
import { reconnect } from '../store/linkActions';
import { type MessageKey, useText } from '../texts';
import { NetworkAlert } from '../widgets/NetworkAlert';
import './NetworkBanner.css';

const CONTACTS = 'api_tilo_all_contacts';
/** How long to show a failure after which the list is still usable. */
const SHORT_MS = 2000;
/** Errors that leave no directory at all. They are shown even if the list of conversations is there. */
const NO_DIRECTORY = [
  'address_book_request_all_fail',
  'address_book_request_all_save_fail',
  'address_book_request_all_timeout',
];

/** A shorter interruption isn't shown: each new token causes one, and the banner would move the whole window. */
const SILENT_MS = 800;

function Waiting({ what }: { what: MessageKey }) {
  const text = useText();
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), SILENT_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return null;
  return (
    <div className="network-banner" role="status">
      <Spin size="small" /> {text(what)}...
    </div>
  );
}

/** Says what keeps the conversations from being up to date. If several things do, the first one is shown. */
export function NetworkBanner() {
  const dispatch = useAppDispatch();
  const { socketStatus, socketError, isConnecting } = useAppState(state => state.link);
  const { initState, initErrorCode } = useAppState(state => state.contacts);
  const network = useAppState(({ chat }) => chat.clientNetworkStatus);
  const listState = useAppState(({ chat }) => chat.channelListState);
  const listError = useAppState(({ chat }) => chat.channelListErrorCode);
  const hasList = useAppState(({ chat }) => chat.isListLoaded && chat.channelList.length > 0);

  if (network === 100) return <NetworkAlert errorCode="client_network_disconnect" apiType={CONTACTS} />;
  if (network === 110) return <NetworkAlert errorCode="client_network_unavailable" apiType={CONTACTS} />;
  if (isConnecting || socketStatus === 'connecting' || socketStatus === 'starting')
    return <Waiting what="connecting" />;
  if (socketStatus === 'unconnected' || socketStatus === 'disconnected')
    return <NetworkAlert errorCode={socketError} apiType={CONTACTS} onClick={() => void dispatch(reconnect(true))} />;
  if (listState === 'start' && !hasList) return <Waiting what="loadingChatMessages" />;
  if (listState === 'error' && !(hasList && NO_DIRECTORY.includes(initErrorCode ?? '')))
    return (
      <NetworkAlert
        errorCode={listError}
        apiType="api_chat_all_channel_list"
        displayTimeout={hasList ? SHORT_MS : undefined}
        onClick={() => void dispatch(initChannelList())}
      />
    );
  if (initState === 'start') return <Waiting what="loadingContacts" />;
  if (initState === 'error')
    return (
      <NetworkAlert errorCode={initErrorCode} apiType={CONTACTS} onClick={() => void dispatch(initContactsDB())} />
    );
  return null;
}
