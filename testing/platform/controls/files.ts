import type { FileControl } from '../control';
import type { House } from '../house';

export const fileControl = ({ storage }: House): FileControl => ({
  setStorage: async changes => {
    for (const [name, value] of Object.entries(changes))
      Object.assign(storage.settings, { [name]: value ?? undefined });
  },
  expireCredentials: async () => storage.expireCredentials(),
});
