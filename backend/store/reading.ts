/** Operations that only read. They never wait for a write, and see only what is committed. */

export { countMembers, findAllChannels, findChannels, findFirstChannels, getChannel } from './channelList';
export { findGroupChannel, findNotGroupChannel, findUtilityChannel } from './channelSearches';
export { countListed } from './channelSync';
export { findGroupAnnouncement } from './channels';
export { getSysConfig } from './config';
export {
  findAllContacts,
  findAllContactsByOrgIds,
  findContacts,
  findContactsByIds,
  findContactsByOrgId,
  findMultiOrgInfoById,
  findTopContacts,
  getContactByCode,
  getContactById,
  getContactByPhone,
  getContactNumByOrgIds,
} from './contacts';
export { findAllDepts, findDeptById, findDeptsByParentId, getRootDept } from './departments';
export { findLightAppCenterData, findMainTabMenus, getAppByKeyword } from './lightApps';
export { findMsgLocalPath, getFileLocalPath, getVideoCoverById } from './localFiles';
export {
  countMsgsFrom,
  findAllChannelMsgsWithKeywordAndType,
  findChannelMsgCountByKeyword,
  findChannelMsgs,
  findChannelMsgsAfterTargetMsg,
  findChannelMsgsWithKeywordAndType,
  findContextMsgs,
  findMessagesByMonth,
  findMoreContextMsgs,
  findMsgsByChannelAndKeyword,
  findMsgsOnTheirWay,
  findNextChannelMsgs,
  getLatestChannelMessages,
  getLatestMsg,
  getMsgById,
} from './messageQueries';
