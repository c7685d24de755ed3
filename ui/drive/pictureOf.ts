import type { Volume, VolumeFile } from '../services/servers';
import { classifyFileType, getFileCategory } from '../services/utils/files';

const isVolume = (item: Volume | VolumeFile): item is Volume => item.type === 'private' || item.type === 'public';

/** The kind of a file by its media type, or by its name where the server doesn't know the type. */
export function pictureOf(item: Volume | VolumeFile) {
  if (isVolume(item)) return item.type === 'private' ? 'folder' : 'disk';
  const { type1 } = classifyFileType(item, 'format');
  return type1 === 'unknown' ? getFileCategory(item.name) : type1;
}
