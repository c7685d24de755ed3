import { useEffect, useMemo, useRef, useState } from 'react';

/** So long after its last move the pointer still counts as on its way to a row. */
const STILL_MS = 600;

/** The items in the order in which they stood when the pointer began to move over them; new ones come last. */
export function inOrder<Item extends { id: string }>(items: readonly Item[], ids: readonly string[]) {
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = ({ id }: Item) => places.get(id) ?? ids.length;
  return [...items].sort((a, b) => placeOf(a) - placeOf(b));
}

/** Nothing moves away under a pointer: what it aims at is what it hits. */
export function useHeldOrder<Item extends { id: string }>(items: readonly Item[]) {
  const [held, setHeld] = useState<readonly string[]>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const release = () => {
    clearTimeout(timer.current);
    setHeld(undefined);
  };
  return {
    items: useMemo(() => (held ? inOrder(items, held) : items), [items, held]),
    onPointerMove() {
      if (!held) setHeld(items.map(({ id }) => id));
      clearTimeout(timer.current);
      timer.current = setTimeout(release, STILL_MS);
    },
    onPointerLeave: release,
  };
}
