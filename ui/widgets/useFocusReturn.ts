import { useEffect, useState } from 'react';

/**
 * When the component that calls this is removed, the focus returns to where it was before, unless something else has
 * got it meanwhile.
 */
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
