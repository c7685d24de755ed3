/**
 * About how many bytes the browser keeps of a page's state, which is whatever can be cloned, also with circles in it. Runs
 * in the page as text: nothing outside of it exists there.
 */
export function sizeOf(state: unknown) {
  const parts = [state];
  const seen = new Set<unknown>();
  let size = 0;
  for (const part of parts) {
    size += typeof part === 'string' ? part.length : 8;
    if (!(part instanceof Object) || seen.has(part)) continue;
    seen.add(part);
    if (ArrayBuffer.isView(part)) parts.push(part.buffer);
    else if (part instanceof ArrayBuffer) size += part.byteLength;
    else if (part instanceof Map || part instanceof Set) for (const entry of part.entries()) parts.push(...entry);
    else for (const entry of Object.entries(part)) parts.push(...entry);
  }
  return size;
}
