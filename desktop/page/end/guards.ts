import type { PageConnection } from './connection';

// Both functions are sent to pages as text and run there before the page's first script: they can't use anything from
// outside of them.

/** Turns off the browser's own shortcuts and menus. Those that a page listens for itself still work. */
export function guardKeys() {
  const EDITING = /^([abcivxyz]|arrow.*|home|end|backspace|delete|insert|enter)$/;
  const EDITING_WITH_SHIFT = /^([vz]|arrow.*|home|end|enter)$/;

  /**
   * Keeps the browser from acting on the event. Done before the page hears of it, since it may keep the event to itself;
   * but many listeners leave alone what seems to be dealt with, so that to them it doesn't.
   */
  const refuse = (event: Event) => {
    event.preventDefault();
    let defaultPrevented = false;
    const preventDefault = () => {
      defaultPrevented = true;
    };
    Object.defineProperties(event, {
      defaultPrevented: { get: () => defaultPrevented },
      preventDefault: { value: preventDefault },
    });
  };
  const refuseIf = <Type extends keyof WindowEventMap>(
    type: Type,
    isUnwanted: (event: WindowEventMap[Type]) => boolean,
  ) => {
    const hear = (event: WindowEventMap[Type]) => isUnwanted(event) && refuse(event);
    const listen = () => addEventListener(type, hear, { passive: false, capture: true });
    listen();
    new MutationObserver(listen).observe(document, { childList: true }); // a page that writes it anew takes them away
  };

  // New tabs, printing, reloading, going back …
  refuseIf('keydown', event => {
    // On keyboards without Latin letters, Ctrl+C is pressed where "C" would be: only `keyCode` knows it there.
    const letter = /^[A-Z]$/.exec(String.fromCharCode(event.keyCode))?.[0];
    const key = (letter ?? event.key).toLowerCase();
    const isEditing = (event.shiftKey ? EDITING_WITH_SHIFT : EDITING).test(key);
    const isCommand = event.ctrlKey && !event.altKey && !isEditing;
    const isGoing = event.altKey && /^(arrow(left|right)|home)$/.test(key);
    const isSpecial = /^(f\d+|browser.*|launch.*)$/.test(key) || (key === 'escape' && event.shiftKey);
    // Escape stops whatever still loads anywhere in the window, for good. A hosted page that has loaded needs it itself:
    // the browser closes the page's own dialogs by it.
    const isStop = key === 'escape' && (self === top || document.readyState !== 'complete');
    return isCommand || isGoing || isSpecial || isStop;
  });
  refuseIf('contextmenu', () => true);
  // Ctrl with the wheel would zoom all windows of the program.
  refuseIf('wheel', event => event.ctrlKey);
}

/** Keeps our own windows where they are. */
export function guardWindow({ on }: Pick<PageConnection, 'on'>, goOn: string) {
  // A reload mustn't lead to the browser's question whether the page may be left: that would take the keyboard to this
  // window.
  const LEAVING_MS = 1000;
  let leavesAt = Number.NEGATIVE_INFINITY;
  const leave = () => {
    leavesAt = performance.now();
  };
  on('.leaving', leave);
  navigation.addEventListener('navigate', ({ navigationType }) => navigationType === 'reload' && leave());
  // The window's X asks the back end, which decides what becomes of the window.
  addEventListener('beforeunload', event => performance.now() - leavesAt < LEAVING_MS || event.preventDefault());
  // A hosted page can take the keyboard also behind another tab or a dialog, and what one writes would go there.
  let writtenIn: EventTarget | null = null;
  addEventListener('focusin', ({ target }) => {
    writtenIn = target;
  });
  const isBehind = (frame: Element) =>
    !frame.checkVisibility() ||
    [...document.querySelectorAll('[aria-modal=true]')].some(each => each.checkVisibility() && !each.contains(frame));
  const takeBack = () => {
    const taker = document.activeElement;
    if (!(taker instanceof HTMLIFrameElement)) return;
    if (!isBehind(taker)) {
      writtenIn = taker;
      return taker.contentWindow?.postMessage(goOn, '*');
    }
    taker.blur();
    (writtenIn as HTMLElement | null)?.focus();
  };
  // Later: the browser only now gives it to that page, and a dialog that closes is still there.
  addEventListener('blur', () => setTimeout(takeBack));
  // The browser takes it from a frame whose next page comes from another site, as after a sign-in.
  on('.lacks-keyboard', id => {
    const frame = document.getElementById(id as string);
    const { activeElement } = document;
    if (activeElement !== frame && (activeElement !== document.body || writtenIn !== frame)) return;
    frame?.blur();
    frame?.focus();
  });
  // A dropped file or link would take the page's place; text may go into a field.
  const preventDrop = (event: DragEvent) => {
    const isInField = (event.target as Element).closest?.('input, textarea, [contenteditable]');
    if (!isInField || event.dataTransfer?.types.includes('Files')) event.preventDefault();
  };
  addEventListener('dragover', preventDrop);
  addEventListener('drop', preventDrop);
}
