export { ChannelService } from './channelService';
export { messageManager } from './messageManager';
export { onPushes, type Push } from './pushes';
export { ChatRefusal, newTracer, type OutgoingMessage, SocketRequestApi } from './requests';
export { extractMessageSummary, nameMentions, useMessageSummary } from './summary';
