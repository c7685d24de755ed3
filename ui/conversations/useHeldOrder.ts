import { useEffect, useMemo, useRef, useState } from 'react';

/** For this time after its last move or press, the pointer still counts as moving towards a row. */
const STILL_MS = 600;

/** Sorts the items in an earlier order, given by their ids. New ones come last. */
export function inOrder<Item extends { id: string }>(items: readonly Item[], ids: readonly string[]) {
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = ({ id }: Item) => places.get(id) ?? ids.length;
  return [...items].sort((a, b) => placeOf(a) - placeOf(b));
}

/**
 * Keeps the order of the rows while the pointer moves over them, so that the user clicks the row that they aim at, and
 * while it is pressed: for the browser, a row that has moved until the button is released isn't clicked.
 */
export function useHeldOrder<Item extends { id: string }>(items: readonly Item[]) {
  const [held, setHeld] = useState<readonly string[]>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const release = () => {
    clearTimeout(timer.current);
    setHeld(undefined);
  };
  const hold = () => {
    if (!held) setHeld(items.map(({ id }) => id));
    clearTimeout(timer.current);
    timer.current = setTimeout(release, STILL_MS);
  };
  return {
    items: useMemo(() => (held ? inOrder(items, held) : items), [items, held]),
    onPointerMove: hold,
    onPointerDown: hold,
    onPointerLeave: release,
  };
}
