import type { Volume, VolumeFile } from '../services/servers';
import { drivePicture } from '../services/utils/files';

const pictures = { private: 'folder', public: 'disk', directory: 'folder' } as const;

/** The kind of picture for an entry or a volume. */
export const pictureOf = (item: Volume | VolumeFile) =>
  item.type === 'regular' ? drivePicture(item.name, item.format) : pictures[item.type];
