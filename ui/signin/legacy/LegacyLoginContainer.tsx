/*
 * Gives the older form its language and swaps it for a device page when one is needed.
 * `LegacyPages` adds `openRegistration`, `finish` and `back` to a common attempt and passes that
 * one object to the form and the device pages. Setting `info` brings up a device page, and `back`
 * clears it again.
 */
import { Spin } from 'antd';
import { useEffect, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { AppLocale } from '../../../shared/records';
import { logger } from '../../services/logger';
import { type DeviceRegisterInfo, signedIn } from '../../services/session';
import { LocaleContext, localeMessageTables, useText } from '../../texts';
import { DeviceRegistrationListView } from '../device/DeviceRegistrationListView';
import { DeviceRegistrationView } from '../device/DeviceRegistrationView';
import { findRegistration, isDeviceListDue } from '../device/registrationData';
import { useAttempt } from '../useAttempt';
import { LegacyLoginForm } from './LegacyLoginForm';

function findLocale() {
  const { locale } = desktop.facts;
  // `||` makes an empty stored entry count as none, so that the desktop's locale is used.
  const lang = (localStorage.getItem('lang') || locale) as AppLocale;
  if (lang !== locale) desktop.tell('changeLocale', { lang });
  return Object.hasOwn(localeMessageTables, lang) ? lang : 'zh-CN';
}

/**
 * The sign-in page of older versions, which no window shows any more: one form, and the device pages if they are
 * needed.
 */
export function LegacyLoginContainer() {
  // Passed as an initializer and not called here, since `findLocale` may send a message to the
  // desktop, which shouldn't be repeated at each render.
  const [lang] = useState(findLocale);
  useEffect(() => {
    localStorage.removeItem('currentEnterprise');
    localStorage.removeItem('currentEnterpriseName');
  }, []);
  return (
    <LocaleContext value={lang}>
      <LegacyPages />
    </LocaleContext>
  );
}

function LegacyPages() {
  const text = useText();
  const running = useAttempt();
  const [info, setInfo] = useState<DeviceRegisterInfo>();
  const [isLoading, setLoading] = useState(false);

  async function openRegistration() {
    setLoading(true);
    setInfo(await findRegistration(text));
    setLoading(false);
    return false;
  }
  // The error has to be caught here: the form's `enter` returns this promise without awaiting it,
  // so its own `catch` wouldn't see a rejection.
  async function finish() {
    try {
      await signedIn();
      return true;
    } catch (error) {
      logger.error('signedIn', error);
      return false;
    }
  }

  const attempt = { ...running, openRegistration, finish, back: () => setInfo(undefined) };
  // The form is only hidden while a device page is open. It stays mounted, so its input and mode
  // are still there after `back`.
  return (
    <>
      {info && isDeviceListDue(info) && <DeviceRegistrationListView signIn={attempt} info={info} />}
      {info && !isDeviceListDue(info) && <DeviceRegistrationView signIn={attempt} info={info} />}
      <div hidden={Boolean(info)}>
        <LegacyLoginForm attempt={attempt} />
      </div>
      {isLoading && <Spin fullscreen />}
    </>
  );
}
