import { type RefObject, useEffect, useEffectEvent } from 'react';

/**
 * Closes a pop-up when the mouse is pressed elsewhere on the page. It listens as long as the component that calls it
 * exists, so a pop-up that opens and closes needs a component of its own. Presses in dialogs, lists of choices and
 * other things that lie beside the page in the document don't count.
 */
export function useOutsidePress(
  popup: RefObject<Element | null>,
  close: (event: MouseEvent) => void,
  press: 'click' | 'mousedown' = 'click',
) {
  const leave = useEffectEvent(close);
  useEffect(() => {
    const openedAt = performance.now();
    let hasBegun = false;
    const hear = (event: MouseEvent) => {
      if (event.timeStamp < openedAt) return; // the press that has opened the pop-up arrives here as well
      hasBegun ||= event.detail <= 1;
      if (!hasBegun) return; // nor does the second half of the double click that has opened it
      const page = popup.current?.closest('body > *');
      const pressed = event.composedPath(); // also has elements that the press has removed meanwhile
      if (page && pressed.includes(page) && !pressed.includes(popup.current as Element)) leave(event);
    };
    document.addEventListener(press, hear);
    return () => document.removeEventListener(press, hear);
  }, [popup, press]);
}
