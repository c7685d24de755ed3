import type { PageConnection } from './connection';

/** What a hosted page wants to know (or only says) with `alert`, `confirm` or `prompt`; it stands still meanwhile. */
export interface HostedQuestion {
  /** The id of the view's frame. */
  view: string;
  /** Who asks: a page could speak in our name otherwise. */
  site: string;
  kind: string;
  message: string;
  /** What is put forward to a `prompt`. */
  text?: string;
  /** It has asked before: a page that goes on asking could never be left otherwise. */
  isRepeated?: boolean;
}
export interface HostedAnswer {
  view: string;
  isYes: boolean;
  text?: string;
  /** The user wants no more of the page. */
  isEnd?: boolean;
}

/**
 * Asks the user what a hosted page asks, over its frame alone: the rest of the window stays usable. Runs in the page
 * before its first script, as text: nothing outside of it exists there.
 */
export function askForViews({ on, tell, facts }: PageConnection) {
  const STYLE = `
    :host { position: fixed; z-index: 1000; display: grid; place-items: center; background: var(--shade); }
    form { box-sizing: border-box; width: min(360px, 90%); padding: 20px; border-radius: 8px;
      background: var(--ground-float); color: var(--text-strong); box-shadow: var(--shadow-float); font: 14px/1.57 var(--font); }
    small { color: var(--text-quiet); }
    p { margin: 4px 0 16px; max-height: 40vh; overflow: auto; white-space: pre-wrap; overflow-wrap: anywhere; }
    input { box-sizing: border-box; width: 100%; margin-bottom: 16px; padding: 6px 8px; border: 1px solid var(--line-strong);
      border-radius: 6px; background: var(--ground); color: inherit; font: inherit; }
    div { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; }
    button { padding: 5px 16px; border: 1px solid var(--line-strong); border-radius: 6px; background: none; color: inherit; font: inherit; }
    button[type=submit] { border-color: transparent; background: var(--accent-fill); color: var(--text-on-fill); }
    :focus-visible { outline: 2px solid var(--focus); outline-offset: 1px; }`;

  /** Take away the question of each view that has one, by the view's id. */
  const removals = new Map<string, () => void>();
  on('.question-over', view => removals.get(view as string)?.());
  on('.question', data => {
    const { view, site, kind, message, text, isRepeated } = data as HostedQuestion;
    const frame = document.getElementById(view);
    if (document.fullscreenElement) void document.exitFullscreen(); // the question would lie behind it
    const isEnglish = (localStorage.getItem('lang') || facts.locale) === 'en-US';
    const host = document.createElement('div');
    const form = document.createElement('form');
    const put = (name: string, properties: object, parent: Element = form) =>
      parent.appendChild(Object.assign(document.createElement(name), properties));

    put('small', { textContent: site });
    put('p', { textContent: message });
    const field = kind === 'prompt' && (put('input', { value: text ?? '', ariaLabel: message }) as HTMLInputElement);
    const buttons = put('div', {});
    const remove = () => {
      const hasKeyboard = document.activeElement === host;
      host.remove();
      removals.delete(view);
      if (hasKeyboard) frame?.focus();
    };
    removals.set(view, remove);
    const answer = (isYes: boolean, isEnd = false) => {
      remove();
      tell('.answer', { view, isYes, text: field ? field.value : undefined, isEnd } satisfies HostedAnswer);
    };
    const no = () => answer(false);
    const end = () => answer(false, true);
    if (isRepeated)
      put(
        'button',
        { type: 'button', textContent: isEnglish ? 'Close the page' : '关闭此页面', onclick: end },
        buttons,
      );
    if (kind !== 'alert')
      put('button', { type: 'button', textContent: isEnglish ? 'Cancel' : '取消', onclick: no }, buttons);
    const yes = put('button', { type: 'submit', textContent: isEnglish ? 'OK' : '确定' }, buttons);
    form.onsubmit = event => {
      event.preventDefault();
      answer(true);
    };
    host.addEventListener('keydown', event => {
      event.stopPropagation(); // the window's own Escape and shortcuts don't concern it
      if (event.key === 'Escape') no();
    });

    const tree = host.attachShadow({ mode: 'open' });
    tree.append(Object.assign(document.createElement('style'), { textContent: STYLE }), form);
    document.body.append(host);
    const follow = () => {
      if (!host.isConnected) return;
      if (!frame?.isConnected) return remove();
      const { left, top, width, height } = frame.getBoundingClientRect();
      const isSeen = width > 0 && height > 0;
      host.style.cssText = isSeen ? `left:${left}px;top:${top}px;width:${width}px;height:${height}px` : 'display:none';
      requestAnimationFrame(follow);
    };
    follow();
    if (field) field.select(); // what one writes takes its place
    // Whoever writes elsewhere in the window goes on writing there.
    if (document.activeElement === frame) (field || yes).focus();
  });
}
