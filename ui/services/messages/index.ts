export {
  type CardDetails,
  type CardLink,
  type CardType,
  readCardDetail,
  recordIn,
  responsiblePeople,
} from './cardDetail';
export { ChannelService } from './channelService';
export {
  copyMessage,
  factsAmongOthers,
  isReply,
  isWithFile,
  mergeMessages,
  readPayload,
  textWithNames,
} from './copies';
export { messagesIn } from './entries';
export { MessageApi } from './favorites';
export { messageManager } from './messageManager';
export { handOutPushes, onPushes, type Push, recalled } from './pushes';
export { ChatRefusal, type OutgoingMessage, SocketRequestApi } from './requests';
export { hasFailed, isKnownToServer, isOnItsWay, isSent } from './sendState';
export {
  eventMembers,
  extractMessageSummary,
  loadNames,
  type NameOf,
  nameMentions,
  recallerOf,
  secrecyOf,
  useMessageSummary,
  useNames,
  useQuoteLine,
} from './summary';
