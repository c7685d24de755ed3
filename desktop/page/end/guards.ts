import type { PageConnection } from './connection';

// Both run in a page before its first script, as text: nothing outside of them exists there.

/** Keeps from any page what a browser's keys and menus do. The page's own listeners come first and may do more. */
export function guardKeys() {
  const EDITING = /^([abcivxyz]|arrow.*|home|end|backspace|delete|insert|enter)$/;
  const EDITING_WITH_SHIFT = /^([vz]|arrow.*|home|end|enter)$/;

  // New tabs, printing, reloading, going back …
  const guard = (event: KeyboardEvent) => {
    const key = event.key.toLowerCase();
    const isEditing = (event.shiftKey ? EDITING_WITH_SHIFT : EDITING).test(key);
    const isCommand = event.ctrlKey && !event.altKey && !isEditing;
    const isGoing = event.altKey && /^(arrow(left|right)|home)$/.test(key);
    const isSpecial = /^(f\d+|browser.*|launch.*)$/.test(key) || (key === 'escape' && event.shiftKey);
    if (isCommand || isGoing || isSpecial) event.preventDefault();
  };
  // Listens anew at each key: whoever listens first is called first.
  const comeLast = () => {
    removeEventListener('keydown', guard);
    addEventListener('keydown', guard);
  };
  addEventListener('keydown', comeLast, true);
  // The wheel with Ctrl would enlarge all windows, also those without the keyboard.
  addEventListener('wheel', event => event.ctrlKey && event.preventDefault(), { passive: false });
  addEventListener('contextmenu', event => event.preventDefault());
}

/** Keeps our own windows where they are. */
export function guardWindow({ on }: Pick<PageConnection, 'on'>) {
  // The browser gives the keyboard to a window that asks whether it may go: one that only loads anew doesn't ask.
  const LEAVING_MS = 1000;
  let leavesAt = Number.NEGATIVE_INFINITY;
  const leave = () => {
    leavesAt = performance.now();
  };
  on('.leaving', leave);
  navigation.addEventListener('navigate', ({ navigationType }) => navigationType === 'reload' && leave());
  // The window's X asks the back end, which decides what becomes of the window.
  addEventListener('beforeunload', event => performance.now() - leavesAt < LEAVING_MS || event.preventDefault());
  // A dropped file or link would take the page's place; text may go into a field.
  const preventDrop = (event: DragEvent) => {
    const isInField = (event.target as Element).closest?.('input, textarea, [contenteditable]');
    if (!isInField || event.dataTransfer?.types.includes('Files')) event.preventDefault();
  };
  addEventListener('dragover', preventDrop);
  addEventListener('drop', preventDrop);
}
