import type { Dialogs } from '../../services/dialogs';

/** The width and the smallest height of the card, in pixels. */
export const CARD = { width: 360, height: 520 };

/** The place of the card: left of the click, or right of it if wanted, and always inside the window. */
export function placeCard({ x, y, align }: Dialogs['visitCard']['input'], { innerWidth, innerHeight } = window) {
  const top = innerHeight - y < 260 ? innerHeight - 544 : y > 284 ? y - 284 : 24;
  const left = align === 'right' ? x + 50 : x - CARD.width - 10;
  const inside = (place: number, most: number) => Math.max(0, Math.min(place, most));
  return { top: inside(top, innerHeight - CARD.height), left: inside(left, innerWidth - CARD.width) };
}
