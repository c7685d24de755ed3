import './EmptyPicture.css';

/** SVG paths, each in a box of 48 by 48 units. */
const drawings = {
  chat: 'M8 11h23v15H19l-6 5v-5H8zM36 18h5v15h-4v5l-6-5H21v-2',
  messages: 'M10 11h28v21H23l-7 6v-6h-6zM17 19h14M17 25h9',
  files: 'M14 8h13l7 7v25H14zM27 8v7h7M19 24h10M19 30h10',
  pictures: 'M9 12h30v24H9zM9 33l10-10 7 7 4-4 9 8M29 17.5a2 2 0 1 0 .01 0',
  links: 'M21 27a6 6 0 0 0 8.5 0l5-5a6 6 0 0 0-8.5-8.5l-2 2M27 21a6 6 0 0 0-8.5 0l-5 5a6 6 0 0 0 8.5 8.5l2-2',
  favorites: 'M24 9l4.6 9.4L39 19.9l-7.5 7.3 1.8 10.3L24 32.6l-9.3 4.9 1.8-10.3L9 19.9l10.4-1.5z',
  search: 'M21 11a10 10 0 1 0 .01 0M28.5 28.5 37 37',
};
export type EmptyPictureName = keyof typeof drawings;

/** A line drawing of what an empty list or page would show. */
export const EmptyPicture = ({ name }: { name: EmptyPictureName }) => (
  <svg className="empty-picture" viewBox="0 0 48 48" aria-hidden="true">
    <circle cx="24" cy="24" r="24" />
    <path d={drawings[name]} transform="translate(6 6) scale(0.75)" />
  </svg>
);
