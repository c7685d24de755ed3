import { frame } from '../icons/shapes';
import { usePicture } from './usePicture';
import './AppPicture.css';

const tiles = [
  [9, 9],
  [22, 9],
  [9, 22],
  [22, 22],
]
  .map(([x = 0, y = 0]) => frame(x, y, 9, 9, 2.5))
  .join('');

/** A light app's icon, or a general one if it is missing or can't be loaded. It fills the element around it. */
export function AppPicture({ src }: { src?: string | null }) {
  const picture = usePicture(src);
  if (picture.src)
    return <img className="app-picture" alt="" referrerPolicy="no-referrer" draggable={false} {...picture} />;
  return (
    <svg className="app-picture" viewBox="0 0 40 40" aria-hidden="true">
      <path d={tiles} />
    </svg>
  );
}
