export { type EmojiKey, emojiCodePattern, emojiImages, emojiNameMap } from './codes';
export { Emoji } from './Emoji';
export { type HighlightOptions, highlightText, type TextPiece } from './highlight';
