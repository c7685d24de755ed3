import type { PageConnection } from './connection';

/** What a person drags: the title strip moves the window, an edge or a corner resizes it. */
export type DragPart = 'title' | 'n' | 'ne' | 'e' | 'se' | 's' | 'sw' | 'w' | 'nw';

/**
 * Lets people move and resize a window without a frame of the desktop's own: it tells which of these parts the pointer
 * is on, and the desktop does the rest. Runs in the page before its first script, as text: nothing outside of it exists
 * there.
 */
export function tellHandles({ tell, on }: PageConnection, isResizable: boolean) {
  const EDGE = 5;
  const CORNER = 12;
  const STRIP = '[data-title-strip]';
  // What acts on a click by itself, inside the strip.
  const ACTIVE = 'button, a, input, textarea, select, [contenteditable], [role=button], [data-no-drag]';

  const isStrip = ({ target }: Event) => {
    const element = target instanceof Element ? target : (target as Node | null)?.parentElement;
    const strip = element?.closest(STRIP);
    return Boolean(strip && !strip.contains(element?.closest(ACTIVE) ?? null));
  };
  /** Nothing is told yet: the page before this one may have left a part behind. */
  let told: DragPart | undefined | null = null;
  const tellPart = (part?: DragPart) => {
    if (part !== told) tell('.handle', part);
    told = part;
  };
  addEventListener('pointerover', event => tellPart(isStrip(event) ? 'title' : undefined));
  addEventListener('selectstart', event => {
    if (isStrip(event)) event.preventDefault();
  });
  if (!isResizable) return;
  addEventListener('dblclick', event => {
    if (isStrip(event) && !event.defaultPrevented) tell('.title-double-click');
  });

  // Eight grips along the window's edges, in a tree of their own, above everything that the page shows.
  const grips: Record<Exclude<DragPart, 'title'>, string> = {
    n: `top:0;left:0;right:0;height:${EDGE}px`,
    s: `bottom:0;left:0;right:0;height:${EDGE}px`,
    w: `left:0;top:0;bottom:0;width:${EDGE}px`,
    e: `right:0;top:0;bottom:0;width:${EDGE}px`,
    nw: `top:0;left:0;width:${CORNER}px;height:${EDGE}px`,
    ne: `top:0;right:0;width:${CORNER}px;height:${EDGE}px`,
    sw: `bottom:0;left:0;width:${CORNER}px;height:${EDGE}px`,
    se: `bottom:0;right:0;width:${CORNER}px;height:${CORNER}px`,
  };
  addEventListener('DOMContentLoaded', () => {
    const host = document.createElement('div');
    const tree = host.attachShadow({ mode: 'closed' });
    for (const [part, place] of Object.entries(grips)) {
      const grip = document.createElement('div');
      grip.style.cssText = `position:fixed;z-index:2147483647;cursor:${part}-resize;${place}`;
      grip.addEventListener('pointerover', event => {
        tellPart(part as DragPart);
        event.stopPropagation();
      });
      tree.append(grip);
    }
    document.documentElement.append(host);
    // What lies along the edges of the screen is the easiest to hit: it belongs to the page.
    on('.maximized', isMaximized => {
      host.style.display = isMaximized ? 'none' : '';
    });
  });
}
