/**
 * Operations that write, each completely or not at all. Those that arrive together share a transaction, and are
 * answered after it is committed.
 */

export { expectChannelList, saveChannelList } from './channelSync';
export {
  addChannelAdmins,
  changeChannel,
  changeChannelAdminInviteOnly,
  changeChannelGroupName,
  changeChannelHasLeft,
  changeChannelOwner,
  changeChannelSilent,
  deleteChannel,
  deleteChannelAdmins,
  hideChannel,
  markRead,
  saveAndLoadChannel,
  saveChannel,
  saveGroupAnnouncement,
  saveNewChannel,
} from './channels';
export { increaseContactClickCount } from './contacts';
export { deleteChannelMsgDraft, saveChannelMsgDraft } from './drafts';
export { saveCommonLightApplications, saveLightAppCenterData, saveMainTabMenus } from './lightApps';
export { deleteFileLocalPath, saveFileLocalPath, saveMsgLocalPath, saveVideoMsgCoverFileName } from './localFiles';
export {
  changeMsgState,
  deleteChannelMessages,
  deleteMessage,
  recallMessage,
  receiveMessage,
  saveMessage,
  saveMessageStates,
  saveMessages,
  saveMsgProgress,
} from './messages';
export { keepPlace, saveMissedMessages, savePlace } from './missedMessages';
