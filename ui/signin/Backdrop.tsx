import type { ComponentType } from 'react';
import { CalendarIcon, EmojiIcon, FeedbackIcon, FileIcon, type IconProps, ImageIcon, PersonalCardIcon } from '../icons';
import './Backdrop.css';

/** Half the height of a tile. */
const SIZE = 52;
const RINGS = 6;
const HEXAGON = [0, 1, 2, 3, 4, 5]
  .map(corner => (corner / 3 + 1 / 6) * Math.PI)
  .map(angle => `${(SIZE * 0.82 * Math.cos(angle)).toFixed(1)} ${(SIZE * 0.82 * Math.sin(angle)).toFixed(1)}`)
  .join('L');

interface Tile {
  x: number;
  y: number;
  ring: number;
}

const along = Array.from({ length: 2 * RINGS + 1 }, (_, index) => index - RINGS);
/** A honeycomb around one tile, in rings. */
const tiles: Tile[] = along.flatMap(row =>
  along.flatMap(column => {
    const ring = Math.max(Math.abs(row), Math.abs(column), Math.abs(row + column));
    return ring > RINGS ? [] : [{ x: Math.sqrt(3) * SIZE * (column + row / 2), y: 1.5 * SIZE * row, ring }];
  }),
);

/** The icons on the tiles around the middle. */
const icons: ComponentType<IconProps>[] = [
  FeedbackIcon,
  PersonalCardIcon,
  EmojiIcon,
  CalendarIcon,
  FileIcon,
  ImageIcon,
];
const around = tiles.filter(({ ring }) => ring === 1);

/** The picture beside the forms: the program's logo, and around it icons for what people do with the program. */
export function Backdrop() {
  return (
    <svg
      className="login-backdrop"
      data-title-strip
      viewBox="-320 -400 640 800"
      preserveAspectRatio="xMidYMid slice"
      aria-hidden="true"
    >
      {tiles.map(({ x, y, ring }) => (
        <path
          key={`${x} ${y}`}
          className={`backdrop-ring-${ring}`}
          d={`M${HEXAGON}z`}
          transform={`translate(${x} ${y})`}
        />
      ))}
      {icons.map((Icon, index) => (
        <foreignObject
          key={Icon.name || index}
          x={(around[index]?.x ?? 0) - 16}
          y={(around[index]?.y ?? 0) - 16}
          width="32"
          height="32"
        >
          <Icon color="--Th01" isPointer={false} />
        </foreignObject>
      ))}
      <path className="backdrop-sign" d="M-17 -12h34M0 -12v27" />
    </svg>
  );
}
