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
    const hear = (event: MouseEvent) => {
      // The press that has opened the pop-up arrives here as well, and so does the second half of a double click.
      if (event.timeStamp < openedAt || event.detail > 1) return;
      const page = popup.current?.closest('body > *');
      const pressed = event.composedPath(); // also has elements that the press has removed meanwhile
      if (page && pressed.includes(page) && !pressed.includes(popup.current as Element)) leave(event);
    };
    document.addEventListener(press, hear);
    return () => document.removeEventListener(press, hear);
  }, [popup, press]);
}
