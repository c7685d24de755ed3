import { type RefObject, useEffect, useEffectEvent } from 'react';

/**
 * Closes a pop-up when the mouse is pressed elsewhere on the page. It listens as long as the component that calls it is
 * shown, so what opens and closes has a component of its own. Presses in dialogs, lists of choices and other things that
 * the document holds beside the page are none on it.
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
      if (event.timeStamp < openedAt) return; // the press that has opened it comes here as well
      const page = popup.current?.closest('body > *');
      const pressed = event.composedPath(); // also what the press has removed meanwhile
      if (page && pressed.includes(page) && !pressed.includes(popup.current as Element)) leave(event);
    };
    document.addEventListener(press, hear);
    return () => document.removeEventListener(press, hear);
  }, [popup, press]);
}
