import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';

const BETWEEN_LOOKS_MS = 100;
const LAST_LOOK_MS = 20;

interface Section {
  top: number;
  height: number;
}

/**
 * The last section that can be scrolled to the top; those after it have too little content below them. `before` if all
 * sections fit into the view.
 */
export function lastReachable(sections: readonly Section[], viewHeight: number, before: number) {
  let sum = 0;
  const place = sections.findLastIndex(({ height }) => (sum += height) >= viewHeight);
  return place < 0 ? before : place;
}

/** The section directly below the bar; `before` if there is none. */
export function sectionAt(sections: readonly Section[], scrolled: number, barHeight: number, before: number) {
  if ((sections[0]?.top ?? 0) > scrolled) return 0;
  const edge = scrolled + barHeight;
  const place = sections.findLastIndex(({ top, height }) => top >= 0 && top - 1 <= edge && edge < top + height);
  return place < 0 ? before : place;
}

/**
 * The index of the section in view, and a function that scrolls to a section. `sections` are the children of `list`,
 * which `container` scrolls.
 */
export function useScrollSpy(
  container: RefObject<HTMLElement | null>,
  bar: RefObject<HTMLElement | null>,
  list: RefObject<HTMLElement | null>,
) {
  const [active, setActive] = useState(0);
  const clicked = useRef({ place: 0, hasWheeled: false });
  const reachable = useRef(0);

  const measure = () => {
    const [box, sections] = [container.current, list.current];
    if (!box || !sections) return [];
    const start = box.getBoundingClientRect().top - box.scrollTop;
    return [...sections.children].map(section => {
      const { top, height } = section.getBoundingClientRect();
      return { top: top - start, height };
    });
  };
  const follow = useEffectEvent(() => {
    const box = container.current;
    if (!box?.clientHeight) return; // hidden behind another tab
    const sections = measure();
    reachable.current = lastReachable(sections, box.clientHeight, reachable.current);
    const { place, hasWheeled } = clicked.current;
    // A clicked section near the end can't be scrolled to the top. It stays marked until the user scrolls.
    if (place >= reachable.current && !hasWheeled) return setActive(place);
    setActive(sectionAt(sections, box.scrollTop, bar.current?.offsetHeight ?? 0, active));
  });
  useEffect(() => {
    const box = container.current;
    if (!box) return undefined;
    let lookedAt = Number.NEGATIVE_INFINITY;
    let timer: ReturnType<typeof setTimeout>;
    const look = () => {
      clearTimeout(timer);
      if (performance.now() - lookedAt < BETWEEN_LOOKS_MS) timer = setTimeout(follow, LAST_LOOK_MS);
      else {
        lookedAt = performance.now();
        follow();
      }
    };
    const wheel = () => void (clicked.current.hasWheeled = true);
    const observer = new ResizeObserver(() => follow());
    observer.observe(box);
    box.addEventListener('scroll', look, { passive: true });
    box.addEventListener('wheel', wheel, { passive: true });
    return () => {
      clearTimeout(timer);
      observer.disconnect();
      box.removeEventListener('scroll', look);
      box.removeEventListener('wheel', wheel);
    };
  }, [container]);

  function goTo(place: number) {
    const section = measure()[place];
    if (!section) return;
    clicked.current = { place, hasWheeled: false };
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    container.current?.scrollTo({
      top: section.top - (bar.current?.offsetHeight ?? 0),
      behavior: isStill ? 'instant' : 'smooth',
    });
    if (place >= reachable.current) setActive(place);
  }
  return { active, goTo };
}
