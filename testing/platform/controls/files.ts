/*
 * Puts sample files into conversations, changes the storage settings and makes storage credentials
 * expire.
 */
import type { FileControl } from '../control';
import type { House } from '../house';
import type { Names } from './names';

export const fileControl = ({ files, storage, world }: House, names: Names): FileControl => ({
  addFile: async (channel, name, size) => files.addSample(names.channel(channel), name, world.now(), size),
  setStorage: async changes => {
    // Null becomes undefined, which unsets that setting; settings not named keep their value.
    for (const [name, value] of Object.entries(changes))
      Object.assign(storage.settings, { [name]: value ?? undefined });
  },
  expireCredentials: async () => storage.expireCredentials(),
});
