export { ChatEditor } from './ChatEditor';
export type { Editor } from './createEditor';
export { EmojiSelector } from './EmojiSelector';
export { SuggestList } from './SuggestList';
export { ToolPopover } from './ToolPopover';
export { useChoice } from './useChoice';
export { useMembers } from './useMembers';
export { useSendKey } from './useSendKey';
