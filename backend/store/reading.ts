/** Operations that only read. They never wait for a write, and see only what is committed. */

export { countMembers, findAllChannels, findChannels, findFirstChannels, getChannel } from './channelList';
export { findGroupChannel, findNotGroupChannel, findUtilityChannelByKeyword } from './channelSearches';
export { countListed } from './channelSync';
export { findGroupAnnouncement } from './channels';
export { getSysConfig } from './config';
export {
  findAllContacts,
  findAllContactsByOrgIds,
  findContacts,
  findContactsByIds,
  findContactsByOrgId,
  findTopContacts,
  getContactByCode,
  getContactById,
  getContactByPhone,
  getContactNumByOrgIds,
  getMultiOrgInfoById,
} from './contacts';
export { findAllDepts, findDeptById, findDeptsByParentId, getRootDept } from './departments';
export { findLightAppCenterData, findMainTabMenus, getAppByKeyword } from './lightApps';
export { findMsgLocalPath, getCoverById, getFileLocalPath } from './localFiles';
export {
  countMsgsFrom,
  findAllChannelMsgsByKeywordAndType,
  findChannelMsgCountByKeyword,
  findChannelMsgs,
  findChannelMsgsAfterTargetMsg,
  findContextMsgs,
  findMessagesByMonth,
  findMoreContextMsgs,
  findMsgsByChannelAndKeyword,
  findMsgsByChannelAndKeywordAndType,
  findMsgsOnTheirWay,
  findNextChannelMsgs,
  getLatestChannelMessages,
  getLatestMsgs,
  getMsgById,
} from './messageQueries';
