/** Random numbers that are the same for the same seed. */
export function makeRandom(seed: number) {
  let state = seed;
  const next = () => {
    // Keeps the state a 32-bit integer, so the sequence stays exact and repeatable however many
    // numbers are drawn.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const whole = (below: number) => Math.floor(next() * below);
  return {
    whole,
    chance: (share: number) => next() < share,
    pick: <T>(list: readonly T[]) => list[whole(list.length)],
    /** `count` different items, in any order. */
    some<T>(list: readonly T[], count: number) {
      const chosen = new Set<T>();
      // Draws again on a repeat. The list's items have to differ, or the set could never reach the
      // wanted size.
      while (chosen.size < Math.min(count, list.length)) chosen.add(list[whole(list.length)]);
      return [...chosen];
    },
  };
}
export type Random = ReturnType<typeof makeRandom>;
