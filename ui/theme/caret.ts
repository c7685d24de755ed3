const RESTS_AFTER_MS = 10_000;

/**
 * Stops the caret's blinking until the next key press or click. In a window that nobody uses it takes more computing
 * time than everything else.
 */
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
