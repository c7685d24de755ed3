import { type RefObject, useEffect } from 'react';
import type { ChatFooterView } from '../composer';
import { openDialogs } from '../services/dialogs';
import { openedMenu } from '../services/menu';
import { letterOf } from '../services/utils/keyboard';
import { useAppState } from '../store';
import { isChatShown } from '../store/chat/channels';
import { isWalkingTabs } from '../widgets/isByKey';

/** In these, typed letters have a meaning of their own. */
const FIELDS = 'input, textarea, [contenteditable="true"], [role="dialog"], [role="menu"]';

/** Whether a key writes something, or is about to. A space isn't among them, because it scrolls the messages. */
const isWriting = (event: KeyboardEvent) =>
  event.ctrlKey || event.metaKey
    ? letterOf(event) === 'v' && !event.altKey
    : !event.altKey && (/^\S$/u.test(event.key) || event.key === 'Dead' || event.key === 'Process');

/** Page Up and Page Down scroll the messages while one writes, too, if the composer shows all of the text. */
function scrollBeside({ key, target }: KeyboardEvent, composer: ChatFooterView | null) {
  const way = { PageUp: -0.9, PageDown: 0.9 }[key];
  const messages = document.querySelector('.message-pane');
  if (way && messages && composer?.holds(target as Element) && composer.isWhole())
    messages.scrollBy({ top: way * messages.clientHeight });
}

/**
 * Gives the composer the keyboard when the user is led to the conversation or comes back to it, after each click that
 * gives it to no other field, and when somebody types outside all fields. The last alone wouldn't do: the first key
 * would get past an input method.
 */
export function useWriting(composer: RefObject<ChatFooterView | null>) {
  const led = useAppState(({ chat }) => chat.focusChannel);
  const isShown = useAppState(isChatShown);
  useEffect(() => {
    if (led) composer.current?.takeKeyboard();
  }, [led, composer]);
  useEffect(() => {
    if (isShown && !isWalkingTabs()) composer.current?.takeKeyboard();
  }, [isShown, composer]);
  useEffect(() => {
    if (!isShown) return undefined;
    const press = (event: KeyboardEvent) => {
      scrollBeside(event, composer.current);
      const isBeside = !event.defaultPrevented && !(event.target as Element).closest(FIELDS);
      if (isBeside && isWriting(event) && !openDialogs.get().length) composer.current?.takeKeyboard();
    };
    const goOn = (clicked: Element) => {
      const isMarking = !getSelection()?.isCollapsed && !clicked.closest('[role=menu]'); // a menu has copied it
      if (!isMarking && !openedMenu.get() && !document.activeElement?.closest(FIELDS)) composer.current?.takeKeyboard();
    };
    /** The keyboard stays while a button or menu is pressed, so that all that they open gives it back to the composer. */
    const stay = (event: MouseEvent) => {
      const target = event.target as Element;
      // A tab hides the composer, and the next conversation may have none: whoever goes there has the keyboard there.
      const leadsOn = event.button === 2 || target.closest('button:not([role=tab], .channel-row)');
      if (leadsOn && !target.closest(FIELDS) && composer.current?.holds(document.activeElement)) event.preventDefault();
    };
    /**
     * Later, when it is clear what the click has opened. Keys that press a button are clicks, too, but not by hand. After
     * clicks in a dialog the keyboard goes back to where it was before that.
     */
    const click = ({ detail, target }: MouseEvent) =>
      detail > 0 && !openDialogs.get().length && setTimeout(() => goOn(target as Element));
    const stop = new AbortController();
    document.addEventListener('keydown', press, stop);
    addEventListener('mousedown', stay, stop);
    addEventListener('click', click, { capture: true, signal: stop.signal });
    return () => stop.abort();
  }, [isShown, composer]);
}
