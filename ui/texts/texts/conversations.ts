/**
 * Holds the texts for the list of conversations and for searching. Several keys share a wording
 * but stay apart, so that each spot can change by itself: `groups` and `groupsTab` read the same,
 * while `utilities` and `utilitiesTitle` differ only in the English capital. `showMoreIn` is the
 * one text with a place; its `title` is inserted untranslated, so it must already be in the shown
 * language, as "Groups" gives "Show more in Groups". All keys share one namespace with the other
 * text files, which is why `stick` here and `stickChat` among the contacts need different names.
 */
export const conversations = {
  // The list and its menu
  hideChat: { zh: '隐藏', en: 'Hide' },
  stick: { zh: '置顶', en: 'Sticky on Top' },
  removeStick: { zh: '取消置顶', en: 'Remove from Top' },
  muteNotifications: { zh: '免打扰', en: 'Mute Notifications' },
  newMessageAlert: { zh: '开启新消息提醒', en: 'New Message Alert' },
  gotMention: { zh: '[有人@我]', en: '[Got a mention]' },
  draft: { zh: '[草稿]', en: '[Draft]' },
  unknownUser: { zh: '未知用户', en: 'Unknown user' },
  sendFailedChatMuted: { zh: '发送失败，频道已被禁言', en: 'Sending failed, channel has been banned' },
  sendFailedSensitiveWords: {
    zh: '发送失败，内容包含敏感词',
    en: 'Sending failed, the content contains sensitive words',
  },

  // Search
  allTab: { zh: '全部', en: 'All' },
  contactsTab: { zh: '联系人', en: 'Contacts' },
  groupsTab: { zh: '群组', en: 'Groups' },
  messagesTab: { zh: '聊天消息', en: 'Messages' },
  appsTab: { zh: '应用', en: 'Apps' },
  groups: { zh: '群组', en: 'Groups' },
  chatRecords: { zh: '聊天记录', en: 'Chat History' },
  chatFiles: { zh: '聊天文件', en: 'Chat Files' },
  apps: { zh: '应用', en: 'Apps' },
  utilities: { zh: '功能', en: 'utilities' },
  utilitiesTitle: { zh: '功能', en: 'Utilities' },
  showMoreIn: { zh: '在{title}中查看更多', en: 'Show more in {title}' },
  seeAll: { zh: '查看全部', en: 'See All' },
  noResultsYet: { zh: '暂无搜索结果', en: 'No results yet' },
  searchMoreContent: { zh: '搜索更多内容', en: 'Search for more content' },
  searchMoreContentHint: {
    zh: '可搜索联系人、群聊、聊天消息',
    en: 'Searchable contacts, group chats, chat messages',
  },
  clearSearch: { zh: '清除', en: 'Clear' },

  // Search history and keys
  searchHistory: { zh: '搜索历史', en: 'Search history' },
  deleteSearchHistoryConfirm: { zh: '确认删除全部搜索历史', en: 'Confirm to delete all search history' },
  deleteAll: { zh: '全部删除', en: 'Delete all' },
  moveCursor: { zh: '移动光标', en: 'Move the cursor' },
  selectItem: { zh: '选择条目', en: 'Select the item' },
  exitSearch: { zh: '退出搜索', en: 'Exit search' },
} as const;
