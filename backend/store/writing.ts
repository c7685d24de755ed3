/**
 * What writes, each whole or not at all. Those that arrive together share one transaction and are answered after its end.
 */

export { saveChannelList, saveRecentMessages } from './channelSync';
export {
  addChannelAdmins,
  changeChannelAdminInviteOnly,
  changeChannelGroupName,
  changeChannelOwner,
  changeChannelSlientStatus,
  deleteChannel,
  deleteChannelAdmins,
  hideChannel,
  markRead,
  saveAndLoadChannel,
  saveChannel,
  saveGroupAnnouncement,
} from './channels';
export { increaseContactClickCount } from './contacts';
export { deleteChannelMsgDraft, saveChannelMsgDraft } from './drafts';
export { saveCommonLightApplications, saveLightAppCenterData, saveMainTabMenus } from './lightApps';
export { getFileLocalPath, saveFileLocalPath, saveMsgLocalPath, saveVideoMsgCoverFileName } from './localFiles';
export {
  bulkSaveMessage,
  changeMsgState,
  deleteChannelMessages,
  deleteMessage,
  recallMessage,
  receiveMessage,
  saveMessage,
  saveMsgProgress,
  updateMessageReadStatusExt,
} from './messages';
export { keepPlace, saveMissedMessages, savePlace } from './missedMessages';
