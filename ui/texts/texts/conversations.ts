export const conversations = {
  // The list and its menu
  deleteChat: { zh: '隐藏', en: 'Hide' },
  stick: { zh: '置顶', en: 'Sticky on Top' },
  removeStick: { zh: '取消置顶', en: 'Remove from Top' },
  muteNotice: { zh: '免打扰', en: 'Mute Notifications' },
  removeMuteNotice: { zh: '开启新消息提醒', en: 'New Message Alert' },
  hasAtMe: { zh: '[有人@我]', en: '[Got a mention]' },
  draft: { zh: '[草稿]', en: '[Draft]' },
  unknown_user: { zh: '未知用户', en: 'Unknown user' },
  channel_was_banned: { zh: '发送失败，频道已被禁言', en: 'Sending failed, channel has been banned' },
  sensitive_content: { zh: '发送失败，内容包含敏感词', en: 'Sending failed, the content contains sensitive words' },

  // Search
  allSearch: { zh: '全部', en: 'All' },
  contactSearch: { zh: '联系人', en: 'Contacts' },
  groupSearch: { zh: '群组', en: 'Groups' },
  chatMessagesSearch: { zh: '聊天消息', en: 'Messages' },
  applicationSearch: { zh: '应用', en: 'Apps' },
  search_all_groups_title: { zh: '群组', en: 'Groups' },
  chatRecords: { zh: '聊天记录', en: 'Chat History' },
  chat_files: { zh: '聊天文件', en: 'Chat Files' },
  apps: { zh: '应用', en: 'Apps' },
  utilities: { zh: '功能', en: 'utilities' },
  utilities_up: { zh: '功能', en: 'Utilities' },
  show_more_in: { zh: '在{title}中查看更多', en: 'Show more in {title}' },
  see_all: { zh: '查看全部', en: 'See All' },
  no_results_yet: { zh: '暂无搜索结果', en: 'No results yet' },
  search_more_content_title: { zh: '搜索更多内容', en: 'Search for more content' },
  search_more_content_sub_title: {
    zh: '可搜索联系人、群聊、聊天消息',
    en: 'Searchable contacts, group chats, chat messages',
  },
  clear_search_input: { zh: '清除', en: 'Clear' },

  // Search history and keys
  search_history: { zh: '搜索历史', en: 'Search history' },
  delete_search_history_tips: { zh: '确认删除全部搜索历史', en: 'Confirm to delete all search history' },
  delete_all: { zh: '全部删除', en: 'Delete all' },
  move_the_cursor: { zh: '移动光标', en: 'Move the cursor' },
  select_the_item: { zh: '选择条目', en: 'Select the item' },
  exit_search: { zh: '退出搜索', en: 'Exit search' },
} as const;
