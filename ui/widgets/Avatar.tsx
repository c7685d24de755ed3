import type { MouseEvent } from 'react';
import { usePerson } from '../services/people';
import { addressOf, ImageCache, type ImageCacheEntry, useAvatarPicture } from '../services/pictures';
import { WindowManager } from '../services/windowManager';
import { Face } from './Face';
import './Avatar.css';

export interface AvatarProps {
  userId?: string;
  username?: string;
  /** Address of the picture, for those who aren't in the directory: accounts, bots, groups. */
  url?: string;
  /** The picture's version, where there is no `userId`. */
  lastUpdate?: string | number;
  /** By default a click enlarges the picture. With null, clicks go to the element around the avatar. */
  onClick?: ((event: MouseEvent) => void) | null;
}

/** Opens the picture in a window of its own, as large as the screen allows. */
function enlarge({ local }: ImageCacheEntry, { naturalWidth: width, naturalHeight: height }: HTMLImageElement) {
  if (!width || !height) return;
  const scale = Math.min(1, (screen.width - 100) / width, (screen.height - 100) / height);
  void WindowManager.open('previewImage', {
    windowWidth: Math.max(600, width * scale),
    windowHeight: Math.max(500, height * scale) + 40,
    defaultShowUrl: local,
    list: [{ url: local, name: String(Date.now()), width, height }],
  });
}

/** Somebody's picture. It fills the element around it, which sets size and shape. */
export function Avatar({ userId, username, url, lastUpdate, onClick }: AvatarProps) {
  const person = usePerson(userId);
  const picture = useAvatarPicture(userId, url, person?.update_time ?? lastUpdate);
  const face = (
    <Face
      id={userId ?? url}
      name={username}
      ownName={person?.name || username}
      isPending={picture === undefined}
      src={picture ? addressOf(picture) : undefined}
      onError={() => picture && void ImageCache.lose(picture)}
    />
  );
  if (onClick === null || (!onClick && !picture)) return face;
  return (
    <button
      type="button"
      className="avatar"
      aria-label={username}
      onClick={event => {
        if (onClick) return onClick(event);
        const image = event.currentTarget.querySelector('img');
        if (picture && image) enlarge(picture, image);
      }}
    >
      {face}
    </button>
  );
}
