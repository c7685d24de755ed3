import { desktop } from '../../desktop/page';

export const PlatformBridge = {
  /** Keeps a picture in a folder of the user's cache; answers its "file:///" address, or null where that failed. */
  cacheImage: async (url: string, folder: string) =>
    (await desktop.call('download', { url, typePath: folder })) ?? null,
};
