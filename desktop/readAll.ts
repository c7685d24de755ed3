/** All that a stream holds. Past the limit it fails: what has no end would fill the memory. */
export async function readAll(stream: AsyncIterable<Buffer>, largestBytes: number) {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of stream) {
    size += part.length;
    if (size > largestBytes) throw new Error(`more than ${largestBytes} bytes`);
    parts.push(part);
  }
  return Buffer.concat(parts);
}
