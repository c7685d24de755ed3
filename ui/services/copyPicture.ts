import { drawable } from '../../desktop/page';
import { encodePicture } from './utils/encodePicture';
import { fileAddress } from './utils/files';

/** Puts a picture on the clipboard, from a data URL or its path; other programs take PNG alone. */
export async function copyPicture(path: string) {
  const reply = await fetch(drawable(fileAddress(path)));
  if (!reply.ok) throw new Error(`${reply.status}`);
  const bitmap = await createImageBitmap(await reply.blob());
  const png = await encodePicture(bitmap, bitmap);
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })]);
}
