import type { CSSProperties } from 'react';
import { drawable } from '../../desktop/page';
import { lastLetter } from './names';
import { usePicture } from './usePicture';
import './Face.css';

export interface FaceProps {
  id?: string | number;
  name?: string;
  /** The name that the letter is taken from, if `name` depends on the language. */
  ownName?: string;
  /** Address of the picture; without one, or when it can't be shown, the name's last character stands in. */
  src?: string;
  /** It isn't known yet whether there is a picture. */
  isPending?: boolean;
  onError?: () => void;
}

/** One of twelve hues from green over blue to red, always the same for an id. */
const hueOf = (id: string) =>
  140 + ([...id].reduce((sum, one) => (sum * 29 + one.charCodeAt(0) * 5) % 9973, 0) % 12) * 22;

/**
 * Somebody's picture. It fills the element around it, which sets size and shape. `Avatar` also finds out where a
 * person's picture is.
 */
export function Face({ id = '', name, ownName = name, src, isPending, onError }: FaceProps) {
  const picture = usePicture(src);
  const fail = () => {
    picture.onError();
    onError?.();
  };
  if (isPending) return <div className="face face-pending" />;
  if (picture.src)
    return (
      <img
        className="face"
        src={drawable(picture.src)}
        alt={name ?? ''}
        decoding="sync"
        draggable={false}
        onError={fail}
      />
    );
  const initial = lastLetter(ownName);
  return initial ? (
    <svg
      className="face face-letter"
      style={{ '--hue': hueOf(String(id || name)) } as CSSProperties}
      viewBox="0 0 40 40"
      preserveAspectRatio="xMidYMid slice"
      role="img"
      aria-label={name}
    >
      <text x="20" y="20">
        {initial}
      </text>
    </svg>
  ) : (
    <svg className="face default-avatar" viewBox="0 0 40 40" aria-hidden="true">
      <circle cx="20" cy="16" r="6.5" />
      <path d="M7.5 34a12.5 10.5 0 0 1 25 0z" />
    </svg>
  );
}
