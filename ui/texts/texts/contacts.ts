/**
 * Holds the texts for the directory, for picking people, and for creating and managing group
 * chats. Counts are filled in without choosing a plural: `userCount` reads "1 user(s)" for 1 and
 * "5 user(s)" for 5. The member limit isn't fixed here but comes in as `groupMemberLimit`, so both
 * languages follow the caller's number. `groupTransferConfirm` takes the new owner's `name`, which
 * stands at different points of the two sentences; only the name of the place has to agree. The
 * space that ends the English `selected` belongs to the text, since the lookup trims nothing.
 */
export const contacts = {
  // The directory and the visit card
  organizationStructure: { zh: '组织架构', en: 'Company/Organization' },
  chatGroup: { zh: '群组', en: 'Group' },
  topContacts: { zh: '常用联系人', en: 'Frequent Contacts' },
  loadingContacts: { zh: '正在加载通讯录', en: 'Contacts loading' },
  noInformationYet: { zh: '暂无信息', en: 'No info yet' },
  department: { zh: '部门', en: 'Department' },

  // Pickers
  selectContacts: { zh: '选择联系人', en: 'Select contacts' },
  selectPersonsFirst: { zh: '请先选择人员', en: 'Please select persons first' },
  selected: { zh: '已选择', en: 'Selected ' },
  userCount: { zh: '{count}个人', en: '{count} user(s)' },
  departmentCount: { zh: '{count}个部门', en: '{count} department(s)' },

  // New chats
  newChat: { zh: '发起聊天', en: 'New Chat' },
  newGroupChat: { zh: '发起群聊', en: 'New Group Chat' },
  joinGroupChat: { zh: '加入群聊', en: 'Join Group Chat' },
  selectOthersToCreateChat: { zh: '不能只选择自己创建频道', en: 'Please select members other than you to create chat' },
  groupMemberLimitNotice: {
    zh: '群聊人数不能超过{groupMemberLimit}人',
    en: 'A group chat cannot have more than {groupMemberLimit} people',
  },
  initializingChat: { zh: '正在发起聊天，请稍候', en: 'Chat initializing...' },
  creatingChat: { zh: '正在创建聊天…', en: 'Creating chat…' },
  newChatFailed: { zh: '聊天发起失败', en: 'Failed to initiate chat' },
  newChatFailedTryAgain: { zh: '发起聊天失败，请重试', en: 'Failed to initiate chat, please try again' },

  // Group information
  groupNameLabel: { zh: '群名称', en: 'Group name' },
  enterGroupName: { zh: '请输入群名称', en: 'Please enter the group name' },
  groupNameChangeFailed: { zh: '群名称修改失败', en: 'Failed to change the group chat name' },
  wordLimitReached: { zh: '字数已达到上限', en: 'The word count has reached the limit' },
  groupMembers: { zh: '群成员', en: 'Group members' },
  seeAllGroupMembers: { zh: '查看全部群成员', en: 'See all group members' },
  groupLeader: { zh: '群主', en: 'Group leader' },
  stickChat: { zh: '置顶聊天', en: 'Sticky on Top' },
  stickFailed: { zh: '置顶失败', en: 'Failed to stick this channel' },
  removeStickFailed: { zh: '取消置顶失败', en: 'Failed to cancel stick the channel' },
  chatHistory: { zh: '聊天记录', en: 'Chat history' },
  dismissGroup: { zh: '解散群聊', en: 'Dismiss Group' },
  dismissGroupConfirm: {
    zh: '群解散后，所有的聊天记录和文件都会被删除',
    en: 'After Dismiss Group, all the chat history and files will be deleted',
  },
  quitGroup: { zh: '退出群聊', en: 'Quit Group' },
  quitGroupConfirm: { zh: '您确定要退出群聊？', en: 'Delete and leave group now?' },
  quitGroupFailed: { zh: '退出群聊失败', en: 'Quit failed, try later' },

  // Group management
  groupManagement: { zh: '群管理', en: 'Group management' },
  administrators: { zh: '管理员', en: 'Administrators' },
  addAdministrators: { zh: '添加管理员', en: 'Add Administrators' },
  selectAdministrators: { zh: '选择管理员', en: 'Select administrators' },
  muteAll: { zh: '全员禁言', en: 'Mute' },
  muteAllChanged: { zh: '群禁言状态调整成功', en: 'Mute setting changed' },
  muteAllChangeFailed: { zh: '群禁言状态调整失败', en: 'Failed to change the mute setting' },
  onlyAdministratorsInvite: { zh: '仅管理员可邀请群成员', en: 'Admins invite members only' },
  groupTransfer: { zh: '转让群主', en: 'Group transfer' },
  selectNewOwner: { zh: '选择新群主', en: 'Select new owner' },
  selectMemberToTransferTo: { zh: '请选择要转让的成员', en: 'Please select the member to transfer' },
  groupTransferConfirm: {
    zh: '确定选择{name}为新群主，主动放弃群主身份',
    en: 'Confirm to choose {name} as the new group owner and give up the group owner identity?',
  },

  // Members
  removeGroupMembers: { zh: '移除群成员', en: 'Remove group members' },
  selectMembersToDelete: { zh: '请选择要删除的成员', en: 'Please select the members you want to delete' },
  groupMembersAdded: { zh: '新成员已加入', en: 'You invited new member to the group chat' },
  addGroupMembersFailed: { zh: '群成员添加失败', en: 'Failed to add group chat members' },
  groupMembersRemoved: { zh: '群成员已移除', en: 'You removed members from the group chat' },
  removeGroupMembersFailed: { zh: '群成员移除失败', en: 'Failed to remove group chat members' },

  // Announcement
  groupAnnouncement: { zh: '群公告', en: 'Group announcement' },
  noGroupAnnouncement: { zh: '暂无群公告', en: 'There is no group announcement yet.' },
  announcementEditPermissions: { zh: '仅群主和管理员才可编辑', en: 'Only group owners and administrators can edit' },
  announcementPublishPermissions: {
    zh: '仅群主和管理员才可发布公告',
    en: 'Only group owners and administrators can publish announcements',
  },
  publishingNotifiesMembers: {
    zh: '发布后会通知全部群成员',
    en: 'After publication, all group members will be notified',
  },
  announcementNotSet: { zh: '群主未设置', en: 'Group owner not set' },
  publish: { zh: '发布', en: 'Publish' },
  publishing: { zh: '发布中...', en: 'publishing' },
  publishAnnouncementConfirm: {
    zh: '发布该公告会通知全部群成员。',
    en: 'Publishing this announcement will notify all group members.',
  },
  publishAnnouncementFailed: { zh: '群公告发布失败', en: 'Group announcement release failed' },
  clearAnnouncementConfirm: { zh: '确定清空群公告？', en: 'Are you sure to clear the group announcement?' },
  continueEditing: { zh: '继续编辑', en: 'Continue editing' },
  exitAnnouncementConfirm: {
    zh: '内容未发布，确定要退出本次编辑？',
    en: 'The content has not been published, do you want to exit this editing?',
  },
} as const;
