import { useRef } from 'react';
import { lookUp } from '../../shared/records';
import { eventBus } from '../services/eventBus';
import { checkSetQuickAuthFilter } from '../services/session';
import { closeSettings, type NavTab, useAppDispatch, useAppState } from '../store';
import { clearUnreadNum } from '../store/chat/channelActions';
import { unreadTotal } from '../store/chat/unread';
import { changeTab } from '../store/tabActions';
import { useLocale } from '../texts';
import { NavTabPicture } from '../widgets/NavTabPicture';
import { walkButtons } from '../widgets/walkButtons';
import { BarButton } from './BarButton';
import './NavTabs.css';

/** Two clicks on the same tab within this time are a double click. */
const DOUBLE_CLICK_MS = 300;

/** The server's own picture, where it gives an address. */
const pictureOf = ({ ico, icoSelected }: NavTab, isShown: boolean) =>
  [isShown ? icoSelected : undefined, ico].find(address => address?.includes('http'));

/** What each tab does beside showing its page when it is clicked. */
function useTabClick() {
  const dispatch = useAppDispatch();
  const last = useRef({ uri: '', time: 0 });

  return ({ uri }: NavTab) => {
    const time = performance.now();
    const isDouble = last.current.uri === uri && time - last.current.time < DOUBLE_CLICK_MS;
    last.current = { uri: isDouble ? '' : uri, time };
    if (isDouble) {
      if (uri === 'native://communicate') eventBus.emit('scrollToNextUnread', {});
      return;
    }
    dispatch(changeTab(uri)); // at once: waiting for a possible second click would feel slow
    dispatch(closeSettings());
    if (uri === 'native://communicate') dispatch(clearUnreadNum());
    if (uri === 'native://application') eventBus.emit('appTabClicked', {});
    if (uri === 'native://application' || uri.includes('http')) checkSetQuickAuthFilter();
  };
}

/** The tabs of the program's pages, each with its number of unread things. */
export function NavTabs() {
  const locale = useLocale();
  const tabs = useAppState(state => state.tabs.navList);
  const areSettingsShown = useAppState(state => state.settings.isShown);
  const badges: Record<string, number | undefined> = {
    'native://communicate': useAppState(state => unreadTotal(state.chat.channelList)),
    'native://application': useAppState(state => state.appCenter.totalAppBadge),
  };
  const choose = useTabClick();

  return (
    <div className="nav-tabs" role="tablist" aria-orientation="vertical" onKeyDown={walkButtons}>
      {tabs.map(tab => {
        const isShown = tab.active && !areSettingsShown;
        return (
          <BarButton
            key={tab.uri}
            role="tab"
            aria-selected={isShown}
            label={tab.title[locale === 'zh-CN' ? 'zh-Hans' : 'en-US']}
            picture={<NavTabPicture uri={tab.uri} isSelected={isShown} src={pictureOf(tab, isShown)} />}
            count={lookUp(badges, tab.uri)}
            onClick={() => choose(tab)}
          />
        );
      })}
    </div>
  );
}
