/**
 * Keeps from our windows what a browser does by itself. The page's own listeners come first and may do more. Runs in
 * the page before its first script, as text: nothing outside of it exists there.
 */
export function guardWindow() {
  const EDITING = /^([acvxyz]|arrow.*|home|end|backspace|delete|insert|enter)$/;
  const prevent = (event: Event) => event.preventDefault();

  // The window's X asks the back end, which decides what becomes of the window.
  addEventListener('beforeunload', prevent);
  // New tabs, printing, reloading, going back, zooming …
  addEventListener('keydown', event => {
    const key = event.key.toLowerCase();
    const isCommand = event.ctrlKey && !event.altKey && !EDITING.test(key);
    const isGoing = event.altKey && /^(arrow(left|right)|home)$/.test(key);
    if (isCommand || isGoing || /^f\d+$/.test(key) || (key === 'escape' && event.shiftKey)) event.preventDefault();
    // Only now: a listener that may refuse the wheel makes all scrolling wait for the page.
    if (key === 'control') addEventListener('wheel', prevent, { passive: false });
  });
  addEventListener('keyup', event => {
    if (event.key === 'Control') removeEventListener('wheel', prevent);
  });
  addEventListener('contextmenu', event => {
    const isText = event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (!isText) event.preventDefault();
  });
  // A dropped file would take the page's place.
  for (const type of ['dragover', 'drop']) addEventListener(type, prevent);
}
