import { type ComponentType, useEffect, useRef, useState } from 'react';
import {
  AboutIcon,
  AccountSecurityIcon,
  GeneralIcon,
  NewMessageNoticeIcon,
  ShortcutKeysIcon,
  SoftwareUpdateIcon,
} from '../icons';
import type { UpgradeCheckResult } from '../services/session';
import { UpgradeManager } from '../services/upgradeManager';
import { useLoaded } from '../services/useLoaded';
import { closeSettings, useAppDispatch } from '../store';
import { type MessageKey, useLocale, useText } from '../texts';
import { CloseButton } from '../widgets/CloseButton';
import { ChangePasswordPage } from './ChangePasswordPage';
import { AboutAppSection } from './sections/AboutAppSection';
import { AccountSecuritySection } from './sections/AccountSecuritySection';
import { GeneralSettingSection } from './sections/GeneralSettingSection';
import { MessageNotificationSection } from './sections/MessageNotificationSection';
import { ShortcutKeysSection } from './sections/ShortcutKeysSection';
import { SoftwareUpdatesSection } from './sections/SoftwareUpdatesSection';
import { useSections } from './useSections';
import './AppSettingPage.css';

export interface SectionProps {
  /** A newer version, if there is one. */
  newVersion?: UpgradeCheckResult;
  onChangePassword: () => void;
}

interface Section {
  key: string;
  title: MessageKey;
  Icon: typeof AboutIcon;
  Section: ComponentType<SectionProps>;
}

const sections: readonly Section[] = [
  {
    key: 'account-and-security',
    title: 'accountAndSecurity',
    Icon: AccountSecurityIcon,
    Section: AccountSecuritySection,
  },
  { key: 'general', title: 'general', Icon: GeneralIcon, Section: GeneralSettingSection },
  {
    key: 'message-notification',
    title: 'messageNotification',
    Icon: NewMessageNoticeIcon,
    Section: MessageNotificationSection,
  },
  { key: 'shortcut-keys', title: 'shortcutKeys', Icon: ShortcutKeysIcon, Section: ShortcutKeysSection },
  { key: 'software-updates', title: 'softwareUpdates', Icon: SoftwareUpdateIcon, Section: SoftwareUpdatesSection },
  { key: 'about-app', title: 'aboutTessaly', Icon: AboutIcon, Section: AboutAppSection },
];

/** The user's settings. They are shown in place of the tab's page. */
export function AppSettingPage() {
  const text = useText();
  const locale = useLocale();
  const dispatch = useAppDispatch();
  const { container, selected, goTo, follow } = useSections();
  const [isChangingPassword, setChangingPassword] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  const version = useLoaded(() => UpgradeManager.checkVersion(locale), []);
  const newVersion = version?.latestVersion && version.statusCode > 0 ? version : undefined;

  const list = useRef<HTMLElement>(null);
  useEffect(() => list.current?.querySelector('button')?.focus(), []);

  return (
    <div className="settings">
      <header className="page-head settings-head">
        <h1>{text('settings')}</h1>
        <CloseButton onClick={() => dispatch(closeSettings())} />
      </header>
      {isChangingPassword && <ChangePasswordPage onPageBack={() => setChangingPassword(false)} />}
      <div className="settings-columns" inert={isChangingPassword}>
        <nav className="side-list" ref={list}>
          {sections.map(({ key, title, Icon }, place) => (
            <button
              type="button"
              className="row-button"
              key={key}
              aria-current={place === selected ? 'true' : undefined}
              onClick={() => goTo(place)}
            >
              <Icon width={20} height={20} color={place === selected ? '--Ic08' : '--Ic03'} />
              {text(title)}
              {key === 'software-updates' && newVersion && <span className="settings-new">{text('newVersion')}</span>}
            </button>
          ))}
        </nav>
        <div className="settings-sections" id="containerElement" ref={container} onScroll={follow}>
          {sections.map(({ key, title, Section }) => (
            <section key={key} id={`setting-${key}`} aria-label={text(title)}>
              <Section newVersion={newVersion} onChangePassword={() => setChangingPassword(true)} />
            </section>
          ))}
        </div>
      </div>
    </div>
  );
}
