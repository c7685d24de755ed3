import { ConfigProvider } from 'antd';
import enUS from 'antd/locale/en_US';
import zhCN from 'antd/locale/zh_CN';
import { type ReactNode, useEffect } from 'react';
import { useLocale } from '../texts';
import { kitTheme, useAppTheme } from '../theme';
import { NoticeLayer } from './NoticeLayer';

const kitLocales = { 'zh-CN': zhCN, 'en-US': enUS };

/** Turns in buttons that are busy. The widget library's own sign has a name, which becomes a part of the button's. */
const busySign = (
  <svg
    className="anticon-spin"
    viewBox="0 0 16 16"
    width="1em"
    height="1em"
    fill="none"
    stroke="currentColor"
    strokeWidth="1.4"
    aria-hidden="true"
  >
    <path d="M8 1.2A6.8 6.8 0 0 1 14.8 8" strokeLinecap="round" />
  </svg>
);

/** The second half of a double click doesn't close again what the first has opened. */
function keepToggled(event: MouseEvent) {
  if (event.detail > 1 && (event.target as Element).closest('button[aria-expanded]')) event.stopPropagation();
}

/** Wraps every screen: sets the widget library's language and theme, and draws toasts and alerts. */
export function Surroundings({ children }: { children: ReactNode }) {
  useEffect(() => {
    addEventListener('click', keepToggled, true);
    return () => removeEventListener('click', keepToggled, true);
  }, []);
  return (
    // Otherwise the widget library writes 确定 as 确 定.
    <ConfigProvider
      locale={kitLocales[useLocale()]}
      theme={kitTheme(useAppTheme())}
      button={{ autoInsertSpace: false, loadingIcon: busySign }}
    >
      {children}
      <NoticeLayer />
    </ConfigProvider>
  );
}
