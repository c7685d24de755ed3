import type { DesktopWindow } from '../../../desktop/types';

/** Shows a window and gives it the focus, whether it was minimised, hidden or behind others. */
export function bringUp(window: DesktopWindow) {
  if (window.isMinimized) window.restore();
  window.setOnTaskbar(true);
  window.show();
}

/** Takes the focus away first, because a hidden window would still count as focused. */
export function hide(window: DesktopWindow) {
  window.blur();
  window.hide();
}

export function putAway(window: DesktopWindow) {
  window.setOnTaskbar(false);
  hide(window);
}

export function showOrHide(window: DesktopWindow) {
  if (window.isFocused) hide(window);
  else bringUp(window);
}
