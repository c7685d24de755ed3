import { useRef, useState } from 'react';

interface Box {
  top: number;
  bottom: number;
}

/**
 * The index of the section that is being read, or -1. `top` is the upper edge of the scrolling box. While scrolling
 * down, only sections after the selected one count; while scrolling up, a section counts once half of it is visible.
 */
export const findSection = (boxes: readonly Box[], top: number, isUp: boolean, selected: number) =>
  boxes.findLastIndex(({ top: start, bottom: end }, place) =>
    isUp ? start < top + 1 && end - top >= (end - start) / 2 : start <= top + 1 && end > top + 1 && place > selected,
  );

const GLIDE_MS = 500;
/** For this time after a click on a title, scrolling doesn't change the selected section. */
const CLICK_MS = 600;

/** Scrolls smoothly to a position. If the user turns the wheel meanwhile, it stops. */
function glide(box: HTMLElement, to: number) {
  const from = box.scrollTop;
  const start = performance.now();
  const lasts = matchMedia('(prefers-reduced-motion: reduce)').matches ? 1 : GLIDE_MS;
  const wheel = new AbortController();
  box.addEventListener('wheel', () => wheel.abort(), { passive: true, signal: wheel.signal });
  const step = (now: number) => {
    if (wheel.signal.aborted) return;
    const part = Math.min(1, Math.max(0, (now - start) / lasts));
    box.scrollTop = from + (to - from) * (1 - (1 - part) ** 3);
    if (part < 1) requestAnimationFrame(step);
    else wheel.abort();
  };
  requestAnimationFrame(step);
}

/** Sections one below the other in a scrolling box, and the one that is being read. */
export function useSections() {
  const container = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState(0);
  const last = useRef({ scrollTop: 0, clickedAt: Number.NEGATIVE_INFINITY });

  function goTo(place: number) {
    const box = container.current;
    const section = box?.children[place] as HTMLElement | undefined;
    if (!box || !section) return;
    setSelected(place);
    last.current.clickedAt = performance.now();
    glide(box, section.offsetTop - box.offsetTop);
  }

  function follow() {
    const box = container.current;
    const { scrollTop, clickedAt } = last.current;
    if (!box || box.scrollTop === scrollTop || performance.now() - clickedAt <= CLICK_MS) return;
    const boxes = [...box.children].map(section => section.getBoundingClientRect());
    const place = findSection(boxes, box.getBoundingClientRect().top, box.scrollTop < scrollTop, selected);
    if (place >= 0) setSelected(place);
    last.current.scrollTop = box.scrollTop;
  }

  return { container, selected, goTo, follow };
}
