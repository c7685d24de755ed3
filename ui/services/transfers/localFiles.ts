import { desktop } from '../../../desktop/page';

export async function postFile(address: string, bytes: Blob) {
  // A slice has no type: with one the browser would ask first whether it may.
  const reply = await fetch(address, { method: 'POST', body: bytes.slice() });
  if (!reply.ok) throw new Error(`the file was not taken: ${reply.status} ${await reply.text()}`);
}

/** Where a file lies; a pasted picture, or a file dropped out of another program, gets a place of its own. */
export async function pathFor(file: File) {
  const known = desktop.pathOf(file);
  if (known) return known;
  const place = await desktop.call('expect-file', { name: file.name });
  if (!place) throw new Error('nobody takes the file');
  await postFile(place.address, file);
  return place.path;
}
