/** Takes out what was put in first if there are more than `most`. */
export function forgetOldest(kept: Map<string, unknown> | Set<string>, most: number) {
  const [oldest = ''] = kept.keys();
  if (kept.size > most) kept.delete(oldest);
}
