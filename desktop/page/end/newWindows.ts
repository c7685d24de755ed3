/**
 * Hands what a page wants to open in a new window to the back end, which decides. Runs before the page's first script,
 * as text: nothing outside of it exists there.
 */
export function followNewWindows(wanted: (url: string) => void) {
  globalThis.open = url => {
    if (url) wanted(new URL(url, location.href).href);
    return null;
  };
  const follow = (event: MouseEvent) => {
    const link = event.composedPath().find(node => node instanceof HTMLAnchorElement && node.href);
    const { href, target } = (link ?? {}) as Partial<HTMLAnchorElement>;
    // What a browser's users do to keep the page that they are on.
    const isMeantSo = event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey;
    if (!href || event.button > 1 || event.defaultPrevented || !(target === '_blank' || isMeantSo)) return;
    event.preventDefault();
    wanted(href);
  };
  addEventListener('click', follow);
  addEventListener('auxclick', follow);
}
