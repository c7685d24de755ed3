import type { DesktopWindow } from '../../../desktop/types';

/** Whatever became of the window: it is on the screen and the taskbar, and has the focus. */
export function bringUp(window: DesktopWindow) {
  if (window.isMinimized) window.restore();
  window.setOnTaskbar(true);
  window.show();
}

/** The blur comes first: a window that was only hidden still counts as focused. */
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
