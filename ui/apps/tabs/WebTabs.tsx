import { type ReactNode, use, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { desktop } from '../../../desktop/page';
import { CloseTabIcon } from '../../icons';
import { afterDialogs } from '../../services/dialogs';
import { AppPicture } from '../../widgets/AppPicture';
import { GuardedPart } from '../../widgets/Guarded';
import { isWalkingTabs } from '../../widgets/isByKey';
import { IsShown } from '../../widgets/OnEscape';
import { useOwnText } from '../texts';
import type { useWebTabs, WebTab } from './useWebTabs';
import './WebTabs.css';

type WebTabsProps<Tab extends WebTab> = Pick<
  ReturnType<typeof useWebTabs<Tab>>,
  'tabs' | 'active' | 'choose' | 'close'
> & {
  /** The page of a tab. It isn't reloaded while another tab is shown. */
  pageOf(tab: Tab): ReactNode;
};

/** A row of tabs, which also moves the window, above the page of the active tab. */
export function WebTabs<Tab extends WebTab>({ tabs, active, choose, close, pageOf }: WebTabsProps<Tab>) {
  const ownText = useOwnText();
  const all = useRef<HTMLDivElement>(null);
  const isShown = use(IsShown);
  /** The page goes on where it had the keyboard before, as in a browser. */
  const takeKeyboard = () => {
    const shown = all.current?.querySelector<HTMLElement>(':scope > section:not([hidden])');
    (shown?.querySelector('iframe') ?? shown)?.focus();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes here brings a page to the front
  useEffect(() => (isShown && !isWalkingTabs() ? afterDialogs(takeKeyboard) : undefined), [active, isShown]);
  /** Also the tab that is shown already takes the keyboard by a click. */
  const show = (change: () => void) => {
    flushSync(change);
    afterDialogs(takeKeyboard);
  };
  /** Whoever has written something there is asked, and stays with it or lets it go. */
  async function leave(key: string, place: number) {
    const page = all.current?.children[place + 1]?.querySelector('iframe');
    const mayLeave = !page || (await desktop.call('leaveViews', { id: page.id })) !== false;
    show(() => (mayLeave ? close(key) : choose(key)));
  }
  return (
    <div ref={all} className="web-tabs">
      <div className="web-tabs-bar" role="tablist" data-title-strip>
        {tabs.map(({ key, label, icon }, place) => (
          <div key={key} className="web-tab" title={label}>
            <button type="button" role="tab" aria-selected={key === active} onClick={() => show(() => choose(key))}>
              <span className="web-tab-picture">
                <AppPicture src={icon} />
              </span>
              <span className="web-tab-label">{label}</span>
            </button>
            {place > 0 && (
              <button
                type="button"
                className="web-tab-close"
                aria-label={`${ownText('closeTab')} ${label}`}
                onClick={() => void leave(key, place)}
              >
                <CloseTabIcon width={10} height={10} color="--Ic03" />
              </button>
            )}
          </div>
        ))}
      </div>
      {tabs.map(tab => (
        <section key={tab.key} hidden={tab.key !== active} tabIndex={-1}>
          <GuardedPart>{pageOf(tab)}</GuardedPart>
        </section>
      ))}
    </div>
  );
}
