export { ChatHistorySearchModal } from './ChatHistorySearchModal';
export { GlobalSearchModal } from './GlobalSearchModal';
export { ModuleSearchBox } from './ModuleSearchBox';
