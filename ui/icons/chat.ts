import { icon } from './icon';
import { circles, frame } from './shapes';

export const StartGroupChatIcon = icon(16, { 1.2: 'M8 2.6v10.8M2.6 8h10.8' });
export const ServiceAccountsIcon = icon(
  20,
  { 1.3: 'M7.15 5h10M7.15 10h10M7.15 15h10' },
  circles(1, [3.3, 5], [3.3, 10], [3.3, 15]),
);
export const GroupDetailsIcon = icon(20, {}, circles(1.75, [4, 10], [10, 10], [16, 10]));
export const MoreEnterprisesIcon = icon(16, {}, circles(1.2, [3, 8], [8, 8], [13, 8]));
export const DoubleArrowIcon = icon(12, { 1: 'M2 2l4 4 4-4M2 6l4 4 4-4' });
/** An arrow that leads into a frame: opens the conversation. */
export const ChatMessageIcon = icon(16, {
  1: 'M3.5 5V3.5a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-7a2 2 0 0 1-2-2V11M1 8h9.2M7.4 5.2L10.2 8l-2.8 2.8',
});
export const SaveToComputerIcon = icon(24, { 1.4: 'M12 3v13.3M6.5 10.8l5.5 5.5 5.5-5.5M3 20.5h18' });
export const DeleteMessagesIcon = icon(24, {
  1.4: 'M2.5 6.2h19M8.5 3h7M4.8 6.2l1 12.8a2 2 0 0 0 2 1.9h8.4a2 2 0 0 0 2-1.9l1-12.8M10 10.5v6M14 10.5v6',
});

export const EmojiIcon = icon(
  24,
  { 1.2: `${circles(9.4, [12, 12])}M7.4 13.4h9.2a4.6 4.6 0 0 1-9.2 0z` },
  circles(1.2, [8.7, 9.4], [15.3, 9.4]),
);
/** Scissors. */
export const ScreenshotIcon = icon(24, {
  1.4: `M6 2.5l9.3 13.9M18 2.5L8.7 16.4${circles(2.9, [7, 18.8], [17, 18.8])}`,
});
export const ImageIcon = icon(24, {
  1.2: `${frame(2.6, 3.6, 18.8, 16.8, 2.5)}${circles(1.7, [16.4, 8.4])}M3 17.6l5.2-6 4.8 5.4 2.8-2.8 5.2 4.6`,
});
export const FileIcon = icon(24, {
  1.2: 'M2.6 18.4V5.6a2 2 0 0 1 2-2h4.9c.6 0 1.1.2 1.5.6l2 2.2h6.4a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H4.6a2 2 0 0 1-2-2zM2.6 10.4h18.8',
});
export const CloudDriveIcon = icon(
  24,
  {
    1.1: `${frame(1.5, 1.5, 21, 21, 2.5)}M9.3 12.6c-1.4 0-2.5-1-2.5-2.4 0-1.15.75-2.1 1.8-2.4.3-1.95 1.7-3.3 3.4-3.3 1.55 0 2.85 1.05 3.3 2.5 1.15.25 1.9 1.3 1.9 2.6 0 1.7-1.2 3-2.7 3zM6 18h7`,
  },
  circles(0.9, [17, 18]),
);
export const FindChatContentIcon = icon(24, {
  1.2: 'M4.6 3.4h14.8a2 2 0 0 1 2 2v10.2a2 2 0 0 1-2 2h-5L12 20.2l-2.4-2.6h-5a2 2 0 0 1-2-2V5.4a2 2 0 0 1 2-2zM7 8.6h10M7 12.6h6',
});

const forwardArrow = 'M14 3.2l7 6-7 6v-3.5c-4.9 0-8.4 1.3-11 4.7.7-5.4 4.6-9.4 11-9.7z';
export const ForwardOneByOneIcon = icon(24, { 1.3: `${forwardArrow}M2.6 20.5h18.8` });
export const MergeForwardIcon = icon(24, { 1.3: `${forwardArrow}M13 17.8h8.4M2.6 21.3h18.8` });
export const MergeFavoritesIcon = icon(24, {
  1.3: 'M11.44 3.37Q12 2.2 12.56 3.37L15.06 8.59L20.79 9.35Q22.08 9.52 21.14 10.42L16.95 14.41L17.99 20.1Q18.23 21.38 17.09 20.76L12 18L6.91 20.76Q5.77 21.38 6.01 20.1L7.05 14.41L2.86 10.42Q1.92 9.52 3.21 9.35L8.94 8.59z',
});
export const FavoritesForwardIcon = icon(16, {
  1: 'M9 2.5l5.5 4.8L9 12.1V9.4c-3.4 0-5.7.9-7.5 3.6.4-4 2.8-7.4 7.5-7.8z',
});
export const FavoritesDeleteIcon = icon(16, {
  1: 'M1.5 3.5h13M5.8 1.5h4.4M3 3.5l.6 9.7a1.4 1.4 0 0 0 1.4 1.3h6a1.4 1.4 0 0 0 1.4-1.3l.6-9.7M6.5 7v4.5M9.5 7v4.5',
});
