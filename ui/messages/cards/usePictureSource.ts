import { useEffect, useState } from 'react';
import { findMedia } from '../../services/transfers';
import { useComeBack } from '../../services/useComeBack';
import { fileAddress } from '../../services/utils/files';

/**
 * The address of a picture; undefined while it is being loaded, null if that has failed. Then it is tried again when the
 * network is back.
 */
export function usePictureSource(channel: string, media: string, path: string | undefined, isComing = false) {
  const [kept, setKept] = useState<{ media: string; path: string | null }>();
  const isWanted = Boolean(media) && !path && !isComing && kept?.media !== media;
  useEffect(() => {
    let isShown = isWanted;
    if (isWanted) void findMedia(channel, media).then(path => isShown && setKept({ media, path }));
    return () => {
      isShown = false;
    };
  }, [channel, media, isWanted]);
  const found = path ?? (media ? (kept?.media === media ? kept.path : undefined) : null);
  const findAgain = () => setKept(undefined);
  useComeBack(Boolean(media) && found === null, findAgain);
  return { source: found && fileAddress(found), findAgain };
}
