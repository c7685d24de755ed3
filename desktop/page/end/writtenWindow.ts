/**
 * Stands for a new window in the page that has opened it empty, to write into it or to set its address later. The
 * sandbox gives a page no such window: what it writes lies over it, until the user closes that. Runs in the page as
 * text: nothing outside of it exists there.
 */
export function writtenWindow(openWindow: (url: string) => boolean) {
  const KEPT_MS = 60_000;
  let frame: HTMLIFrameElement | undefined;
  /** Kept when it is closed, since many pages then take their listeners away. */
  let content: Window | null = null;
  let isClosed = false;
  const close = () => {
    isClosed = true;
    const host = (frame?.getRootNode() as ShadowRoot | undefined)?.host;
    if (frame?.contentDocument) frame.contentWindow?.dispatchEvent(new Event('beforeunload')); // many clean up there
    frame?.closest('dialog')?.close(); // gives the keyboard back
    host?.remove();
  };
  const show = () => {
    if (frame) return frame;
    const [host, dialog, button] = [
      document.createElement('div'),
      document.createElement('dialog'),
      document.createElement('button'),
    ];
    frame = document.createElement('iframe');
    // Set one by one, as a page's security policy may forbid styles in its text.
    dialog.style.cssText = `box-sizing: border-box; width: 100%; height: 100%; max-width: none; max-height: none;
      padding: 0; border: 0; display: flex; flex-direction: column; background: white`;
    button.style.cssText =
      'align-self: flex-end; padding: 4px 12px; border: 0; background: none; color: black; font: 16px/24px sans-serif';
    frame.style.cssText = 'flex: 1; border: 0';
    button.textContent = '✕';
    button.ariaLabel = /^zh/.test(navigator.language) ? '关闭' : 'Close';
    button.onclick = dialog.onclose = close;
    dialog.append(button, frame);
    host.attachShadow({ mode: 'closed' }).append(dialog);
    document.documentElement.append(host);
    dialog.showModal();
    content = frame.contentWindow;
    Object.assign(content as Window, { opener: self, close });
    frame.focus();
    return frame;
  };
  /** Shows what the page has made itself. What a sandbox doesn't show, like a PDF, is saved. */
  const showMade = async (url: string) => {
    const made = await fetch(url).then(
      answer => answer.blob(),
      () => undefined, // the page's security policy forbids it
    );
    // Many pages take their address back at once.
    const href = made && /^blob:/i.test(url) ? URL.createObjectURL(made) : url;
    if (href !== url) setTimeout(() => URL.revokeObjectURL(href), KEPT_MS);
    if (!made || /^(image|audio|video|text\/(html|plain))\b/.test(made.type)) show().src = href;
    else Object.assign(document.createElement('a'), { href, download: document.title }).click();
  };
  const lead = (to: unknown) => {
    const url = String(to);
    if (/^(blob|data):/i.test(url)) void showMade(url);
    else if (!/^(about:blank)?$/i.test(url) && openWindow(url)) close();
  };
  const place = {
    assign: lead,
    replace: lead,
    get href() {
      return 'about:blank';
    },
    set href(url) {
      lead(url);
    },
  };
  /** What a window has before anything is written into it. */
  const empty: Record<PropertyKey, unknown> = {
    ...{ opener: self, focus() {}, blur() {}, close },
    get closed() {
      return isClosed;
    },
    get location() {
      return place;
    },
    set location(url) {
      lead(url);
    },
  };
  const written = new Proxy(empty, {
    get(_, name) {
      const isAsked = typeof name === 'symbol' || name === 'then'; // by whatever shows or awaits it
      if (name in empty || isAsked) return empty[name];
      const window = isClosed ? content : show().contentWindow;
      const value: unknown = Reflect.get(Object(window), name);
      // The browser's own functions work on the window alone.
      return typeof value === 'function' && !value.prototype ? value.bind(window) : value;
    },
    set: (_, name, value) => Reflect.set(name in empty || isClosed ? empty : Object(show().contentWindow), name, value),
  });
  return { empty, written, lead } as unknown as { empty: Window; written: Window; lead(url: unknown): void };
}
