export { ChatEditor } from './ChatEditor';
export type { Editor } from './createEditor';
export { EmojiSelector } from './EmojiSelector';
