import type { ReactNode } from 'react';
import { LiveValue } from './live';

export interface MenuItem {
  text: string;
  icon?: ReactNode;
  isDisabled?: boolean;
  run(): void;
}

interface Point {
  x: number;
  y: number;
}

interface OpenMenu extends Point {
  items: readonly (MenuItem | 'line')[];
}

/** The window's one menu, drawn by the frame. */
export const openedMenu = new LiveValue<OpenMenu | undefined>(undefined);

/** Where a menu or a card opens after a click: at the pointer, or below the button where that was pressed by a key. */
export function pointFor({ x, y }: Point): Point {
  const button = x || y ? undefined : document.activeElement?.getBoundingClientRect();
  return button ? { x: button.left, y: button.bottom } : { x, y };
}

/**
 * Opens the window's menu at a point, in place of the one that is open:
 * `onContextMenu={({ nativeEvent }) => openMenu(nativeEvent, […])}`. Rows hold no items: they make them when asked.
 */
export function openMenu(point: Point, items: OpenMenu['items']) {
  // A line is left out where it wouldn't stand between two entries.
  const shown = items.filter((item, i) => item !== 'line' || (i > 0 && items[i - 1] !== 'line'));
  if (shown.at(-1) === 'line') shown.pop();
  openedMenu.set(shown.length ? { ...pointFor(point), items: shown } : undefined);
}

export const closeMenu = () => openedMenu.set(undefined);
