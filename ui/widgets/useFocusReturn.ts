import { useEffect, useState } from 'react';

/** When what is drawn here goes, the keyboard is back where it was before, unless the closing has led somewhere else. */
export function useFocusReturn() {
  const [opener] = useState(() => document.activeElement);
  useEffect(
    () => () => {
      if (opener instanceof HTMLElement && document.activeElement === document.body)
        opener.focus({ preventScroll: true });
    },
    [opener],
  );
}
