import { useEffect } from 'react';
import { openDialogs } from '../services/dialogs';
import { WindowManager } from '../services/windowManager';

/** Escape closes a small window, unless it closes something in it. */
export function useEscape() {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const isTaken = event.defaultPrevented || event.isComposing || openDialogs.get().length > 0;
      if (event.key === 'Escape' && !isTaken) WindowManager.close();
    };
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, []);
}
