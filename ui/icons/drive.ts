import { icon } from './icon';
import { frame } from './shapes';

export const ListViewIcon = icon(16, { 1.2: 'M5.5 3.5h8M5.5 8h8M5.5 12.5h8M2.5 3.5v.1M2.5 8v.1M2.5 12.5v.1' });
export const GridViewIcon = icon(16, {
  1.2: frame(2, 2, 5, 5, 1) + frame(9, 2, 5, 5, 1) + frame(2, 9, 5, 5, 1) + frame(9, 9, 5, 5, 1),
});
