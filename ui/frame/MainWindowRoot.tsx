import { Button } from 'antd';
import { Suspense, useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';
import { eventBus } from '../services/eventBus';
import { AouthorizationManager, useSession } from '../services/session';
import { useAppDispatch, useAppState } from '../store';
import { followChat } from '../store/chat/followChat';
import { type MessageKey, useLocale, useText } from '../texts';
import { AlertView } from '../widgets/AlertView';
import { Face } from '../widgets/Face';
import { pageOf } from './tabs';
import './MainWindowRoot.css';

/** Says why the session has ended; the program starts anew once that is read. */
function ForcedSignOutAlert() {
  const text = useText();
  const [reason, setReason] = useState<MessageKey>();
  useEffect(() => eventBus.addListener('forceSignOut', ({ message }) => setReason(first => first ?? message)), []);
  return (
    <AlertView
      isOpen={Boolean(reason)}
      title={reason && text(reason)}
      confirmTitle={text('sure')}
      onConfirm={() => desktop.tell('forceSignOut')}
    />
  );
}

/** The pages of the tabs. Each is made when it is first shown, and stays as it is behind the others. */
function Tabs() {
  const locale = useLocale();
  const tabs = useAppState(state => state.channel.navList);
  const shown = useAppState(state => state.channel.activeTabId ?? state.channel.defaultActiveTabId);
  const dispatch = useAppDispatch();
  const [visited, setVisited] = useState(new Set([shown]));
  const show = (uri: string) => {
    setVisited(new Set([...visited, uri]));
    dispatch({
      type: 'CHANGE_MAIN_TAB',
      navList: tabs.map(tab => ({ ...tab, active: tab.uri === uri })),
      activeTabId: uri,
    });
  };
  return (
    <>
      <nav>
        {tabs.map(tab => (
          <Button key={tab.uri} type={tab.uri === shown ? 'primary' : 'text'} onClick={() => show(tab.uri)}>
            {tab.title[locale === 'en-US' ? 'en-US' : 'zh-Hans']}
          </Button>
        ))}
      </nav>
      {tabs.map(tab => {
        const Page = pageOf(tab);
        return (
          visited.has(tab.uri) && (
            <main key={tab.uri} hidden={tab.uri !== shown}>
              <Suspense>
                <Page tab={tab} isShow={tab.uri === shown} />
              </Suspense>
            </main>
          )
        );
      })}
    </>
  );
}

/** The main window of a signed-in user. */
export default function MainWindowRoot() {
  const text = useText();
  const dispatch = useAppDispatch();
  const [isLeaving, setLeaving] = useState(false);
  const profile = useSession(session => session.profile);
  const enterprise = useSession(session => session.enterprise?.name);
  const name = `${profile?.first_name ?? ''}${profile?.last_name ?? ''}`;
  useEffect(() => dispatch(followChat()), [dispatch]);
  return (
    <div className="main-window">
      <header data-title-strip>
        <div className="main-window-face">
          <Face id={profile?.id} name={name} />
        </div>
        <h1>{name}</h1>
        <p>{enterprise}</p>
        <Button
          loading={isLeaving}
          onClick={() => {
            setLeaving(true);
            void AouthorizationManager.signOut();
          }}
        >
          {text('logout')}
        </Button>
      </header>
      <Tabs />
      {/* Who leaves needn't hear that the servers have ended the session. */}
      {!isLeaving && <ForcedSignOutAlert />}
    </div>
  );
}
