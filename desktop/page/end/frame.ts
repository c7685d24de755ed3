import type { PageConnection } from './connection';

/** What a person drags: the title strip moves the window, an edge or a corner resizes it. */
export type DragPart = 'title' | 'n' | 'ne' | 'e' | 'se' | 's' | 'sw' | 'w' | 'nw';

/** Where on the screen the pointer was pressed, and on what. */
export interface DragStart {
  part: DragPart;
  x: number;
  y: number;
}

/**
 * Lets people move and resize a window without a frame of the desktop's own: it says where a drag begins, the back end
 * follows the pointer. Runs in the page before its first script, as text: nothing outside of it exists there.
 */
export function followPointer({ tell, on }: PageConnection, isResizable: boolean) {
  const EDGE = 5;
  const CORNER = 12;
  const STRIP = '[data-title-strip]';
  // What acts on a click by itself, inside the strip.
  const ACTIVE = 'button, a, input, textarea, select, [contenteditable], [role=button], [data-no-drag]';

  const drag = ({ screenX, screenY }: PointerEvent, part: DragPart) =>
    tell('.drag', { part, x: screenX, y: screenY } satisfies DragStart);
  const onStrip = (type: 'pointerdown' | 'dblclick' | 'selectstart', run: (event: Event) => void) =>
    addEventListener(type, event => {
      const target = event.target instanceof Element ? event.target : (event.target as Node | null)?.parentElement;
      const strip = target?.closest(STRIP);
      const isOther = event instanceof MouseEvent && event.button !== 0;
      if (strip && !strip.contains(target?.closest(ACTIVE) ?? null) && !isOther && !event.defaultPrevented) run(event);
    });
  onStrip('pointerdown', event => drag(event as PointerEvent, 'title'));
  onStrip('selectstart', event => event.preventDefault());
  if (!isResizable) return;
  onStrip('dblclick', () => tell('.title-double-click'));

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
      grip.addEventListener('pointerdown', event => {
        if (event.button === 0) drag(event, part as DragPart);
        event.preventDefault();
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
