import type { Listen } from './hostedLinks';

// Both functions run in hosted pages as text: nothing outside of them exists there.

/**
 * Gives the keyboard back to the frame in a page where its user was: when a view gets it again, the browser gives it to
 * the view's outermost page alone. Part of the hidden script.
 */
export function returnKeyboard(goOn: string, listen: Listen) {
  // Each frame tells the page around it that it has the keyboard, and hears from there when to go on.
  let hasKeyboard = false;
  let writtenIn: Window | undefined;
  const tellParent = () => parent !== top && parent.postMessage(goOn, '*');
  listen('focus', ({ target }) => {
    if (target !== self) return;
    hasKeyboard = true;
    tellParent();
  });
  listen('blur', ({ target }) => {
    if (target === self) hasKeyboard = false;
  });
  listen('mousedown', () => (writtenIn = undefined));
  listen('message', event => {
    if (event.data !== goOn) return;
    event.stopImmediatePropagation();
    if (event.source !== parent) {
      writtenIn = event.source as Window;
      return tellParent();
    }
    const isInField = document.activeElement !== document.body && !document.activeElement?.matches('iframe, frame');
    if (!hasKeyboard || isInField) return;
    writtenIn?.focus();
    writtenIn?.postMessage(goOn, '*');
  });
}

/**
 * Lets a page take the keyboard only while it has it or is touched, and keeps the field that it wants until then. Runs
 * among the page's own scripts.
 */
export function guardKeyboard() {
  const { apply } = Reflect;
  // A page that its user has just touched could take the keyboard from the conversation in which they write by now.
  let isTouched = false;
  addEventListener('mousedown', () => (isTouched = true), true);
  addEventListener('blur', () => (isTouched = false));
  /** Also when a page around this one has it. */
  const mayTake = () => {
    let page: Window = self;
    try {
      while (!page.document.hasFocus() && page.parent !== top) page = page.parent;
      return isTouched || page.document.hasFocus();
    } catch {
      return true; // that page is another site's
    }
  };
  const { focus } = HTMLElement.prototype;
  const takeWindow = globalThis.focus;
  globalThis.focus = () => void (mayTake() && takeWindow());
  // A page that doesn't have the keyboard can't choose its field, and the browser takes the one that it had when somebody
  // goes on in our page: it gets that field together with the keys.
  let wanted: HTMLElement | undefined;
  const takers = [
    [HTMLElement, 'focus'],
    [HTMLInputElement, 'select'],
    [HTMLTextAreaElement, 'select'],
  ] as const;
  for (const [{ prototype }, name] of takers) {
    const take = Reflect.get(prototype, name);
    const choose = function (this: HTMLElement, ...given: unknown[]) {
      if (mayTake()) apply(take, this, given);
      wanted = document.hasFocus() ? undefined : this;
    };
    Object.assign(prototype, { [name]: choose });
  }
  addEventListener('focusout', event => {
    wanted = event.composedPath()[0] as HTMLElement;
    setTimeout(() => document.hasFocus() && (wanted = undefined)); // it was left within the page
  });
  addEventListener('focus', () => {
    if (wanted && document.activeElement === document.body) apply(focus, wanted, [{ preventScroll: true }]);
    wanted = undefined;
  });

  // The browser leaves `autofocus` alone in frames of other sites, so that a sign-in would lose what one types at once.
  const beginInField = () => {
    if (parent === top && document.activeElement === document.body)
      document.querySelector<HTMLElement>('[autofocus]')?.focus();
  };
  addEventListener('DOMContentLoaded', beginInField);
}
