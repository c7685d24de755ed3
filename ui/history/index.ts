export { ComplexMessageWindow } from './ComplexMessageWindow';
export { ChatHistoryWindow } from './chat/ChatHistoryWindow';
export { FavoriteChatMsgDetailWindow } from './favorites/FavoriteChatMsgDetailWindow';
export { FavoritesPage } from './favorites/FavoritesPage';
export { ChatImageWindow } from './viewers/ChatImageWindow';
export { ImagePreviewWindow } from './viewers/ImagePreviewWindow';
export { VideoPlayerWindow } from './viewers/VideoPlayerWindow';
