import { frame } from '../../icons/shapes';

const tiles = [
  [560, 18],
  [618, 40],
  [676, 22],
  [590, 84],
  [650, 98],
  [712, 80],
];

/** The banner for enterprises without their own, in the colours of the theme. */
export const BuiltInBanner = () => (
  <svg viewBox="0 0 800 160" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
    <path d="M0 0h800v160H0z" style={{ fill: 'var(--selected)' }} />
    <path d="M0 160c180-110 420 20 800-120v120z" style={{ fill: 'var(--Th01)', opacity: 0.16 }} />
    <path
      d={tiles.map(([x = 0, y = 0]) => frame(x, y, 42, 42, 10)).join('')}
      style={{ fill: 'var(--Th01)', opacity: 0.35 }}
    />
  </svg>
);
