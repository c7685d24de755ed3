const RESTS_AFTER_MS = 10_000;

/** A blinking caret costs more than all else in a window that nobody touches: it stands still until the next key or press. */
export function restCaret() {
  const { dataset } = document.documentElement;
  let rest: ReturnType<typeof setTimeout>;
  const blink = () => {
    clearTimeout(rest);
    delete dataset.caret;
    rest = setTimeout(() => {
      dataset.caret = 'still';
    }, RESTS_AFTER_MS);
  };
  for (const event of ['keydown', 'pointerdown', 'focus']) addEventListener(event, blink, true);
}
