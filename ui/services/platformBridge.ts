import { here } from './here';

export const PlatformBridge = {
  /** Keeps a picture in a folder of the user's cache; answers its "file:///" address, or null where that failed. */
  cacheImage: async (url: string, folder: string) =>
    (await here.call('keepPicture', { url, typePath: folder })) ?? null,
};
