/**
 * Hands what a page wants to open in a new window to the back end, which decides. Runs before the page's first script,
 * as text: nothing outside of it exists there.
 */
export function followNewWindows(wanted: (url: string) => void) {
  globalThis.open = url => {
    if (url) wanted(new URL(url, location.href).href);
    return null;
  };
  addEventListener('click', event => {
    const link = event.composedPath().find(node => node instanceof HTMLAnchorElement && node.target === '_blank');
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    wanted((link as HTMLAnchorElement).href);
  });
}
