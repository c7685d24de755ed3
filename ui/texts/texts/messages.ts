export const messages = {
  // Kinds of messages
  textMessage: { zh: '文本消息', en: 'text message' },
  chatMessage: { zh: '消息', en: 'message' },
  image: { zh: '图片', en: 'Image' },
  sentPhoto: { zh: '图片', en: 'image' },
  video: { zh: '视频', en: 'Video' },
  audio: { zh: '语音', en: 'Audio' },
  voiceMessage: { zh: '语音', en: 'Voice message' },
  file: { zh: '文件', en: 'File' },
  link: { zh: '链接', en: 'Link' },
  comment: { zh: '回复', en: 'Reply' },
  newMessage: { zh: '新消息', en: 'New Message' },
  mergedChatHistory: { zh: '合并转发', en: 'Chat History' },
  whisper: { zh: '悄悄话', en: 'Whisper' },
  burnAfterReading: { zh: '阅后即焚', en: 'Burn after reading' },
  burnAfterReadingMessage: { zh: '阅后即焚消息', en: 'Burn after reading message' },
  supervisoryMessage: { zh: '督办消息', en: 'Supervisory Message' },
  dailyReportMessage: { zh: '每日要情消息', en: 'Daily Report Message' },

  // The message list
  haveGreatDay: { zh: '今天也要加油！', en: 'Have a great day!' },
  loadingChatMessages: { zh: '聊天信息加载中', en: 'Chat messages loading' },
  connecting: { zh: '连接中', en: 'Connecting' },
  newMessageCount: { zh: '{count} 条新消息', en: '{count} new message(s)' },
  uploaded: { zh: '已上传', en: 'Uploaded' },
  continueSending: { zh: '继续发送', en: 'Continue sending' },
  sendFailedTryLater: { zh: '发送失败，请稍后再试', en: 'Send Failed, please try again later' },
  noPermissionToChat: { zh: '没有权限发起聊天', en: 'No permission to initiate chat' },
  cannotMentionTwice: { zh: '不能重复@', en: 'The same person cannot be mentioned twice' },

  // Read states. In groups the number of members is put before the text.
  allRead: { zh: '全部已读', en: 'All read' },
  groupUnread: { zh: '人未读', en: ' unread' },
  unread: { zh: '未读', en: 'unread' },
  read: { zh: '已读', en: 'read' },
  alreadyRead: { zh: '已阅读', en: 'Read' },

  // The menu of a message
  recall: { zh: '撤回', en: 'Recall' },
  recallFailed: { zh: '撤回失败', en: 'Recall Failed' },
  recallTooLate: {
    zh: '发送时间超过2分钟的消息，不能被撤回',
    en: 'Messages sent more than 2 minutes ago cannot be recalled',
  },
  selectMultiple: { zh: '多选', en: 'Select Multiple' },
  selectionLimit: { zh: '最多选择50条消息', en: 'Select up to 50 messages' },
  saveAs: { zh: '另存为', en: 'Save As' },
  showInFolder: { zh: '在文件夹中显示', en: 'Show in Folder' },
  askAiAssistant: { zh: '问AI助理', en: 'Ask AI Agent' },
  favoriteLimitReached: { zh: '收藏数量已达到上限', en: 'The maximum number of collections has been reached' },

  // Recalled messages
  you: { zh: '你', en: 'You' },
  recalledMessage: { zh: '{recaller}撤回了一条消息', en: '{recaller} recalled a message' },
  recalledGroupAnnouncement: { zh: '{recaller}撤回了一条群公告', en: '{recaller} recalled a group announcement' },
  editAgain: { zh: '重新编辑', en: 'Re-edit' },
  thisMessageRecalled: { zh: '该消息已被撤回', en: 'The message has been recalled' },
  messageRecalled: { zh: '消息已被撤回', en: 'Message has been recalled' },

  // Replies. The title of a comment is made of the label, a name, the genitive and a kind of message.
  replyDetails: { zh: '回复详情', en: 'Reply details' },
  replies: { zh: '回复', en: 'Replies' },
  commentLabel: { zh: '评论了：', en: 'Commented:' },
  genitive: { zh: '的', en: "'s " },

  // Cards
  fileSize: { zh: '文件大小：{size}', en: 'File size: {size}' },
  downloadFile: { zh: '下载文件', en: 'Download file' },
  alreadyDownloadingFile: {
    zh: '该文件已存在下载任务，请勿重复下载',
    en: 'The file already has a download task. Please do not download again',
  },
  clickToView: { zh: '点击查看', en: 'Click to view' },
  onlyYou: { zh: '仅你可见', en: 'Only visible to you' },
  viewDetails: { zh: '查看详情', en: 'View details' },
  handleWithMobileApp: { zh: '请在手机端处理', en: 'Please deal with it on the Tessaly mobile client' },
  notSupportedYet: { zh: '桌面端暂不支持，请到移动端处理', en: 'Not supported yet. Please handle on mobile.' },
  poweredByAi: { zh: '由AI提供支持', en: 'Powered by AI' },

  // Daily report
  dailyReport: { zh: '每日要情', en: 'Daily Report' },
  morning: { zh: '上午', en: 'Morning' },
  afternoon: { zh: '下午', en: 'Afternoon' },
  evening: { zh: '晚上', en: 'Evening' },
  viewDailyReport: { zh: '查看每日要情', en: 'View daily report' },

  // Supervised task
  supervisoryTask: { zh: '督办任务', en: 'Supervisory Task' },
  taskName: { zh: '任务名称', en: 'Task Name' },
  taskContent: { zh: '事项内容', en: 'Task Details' },
  executor: { zh: '责任人', en: 'Responsible Person' },
  assignmentDate: { zh: '交办日期', en: 'Assignment Date' },
  deadline: { zh: '限办日期', en: 'Due Date' },
  viewTaskDetails: { zh: '查看督办详情', en: 'View task details' },
  taskNameEmpty: { zh: '任务名称不能为空', en: 'Task name cannot be empty' },
  taskContentEmpty: { zh: '事项内容不能为空', en: 'Task details cannot be empty' },
  executorEmpty: { zh: '责任人不能为空', en: 'Responsible person cannot be empty' },
  assignmentDateEmpty: { zh: '交办日期不能为空', en: 'Assignment date cannot be empty' },
  deadlineEmpty: { zh: '限办日期不能为空', en: 'Due date cannot be empty' },
  datesInvalid: { zh: '限办日期不可早于交办日期', en: 'Due date cannot be earlier than assignment date' },

  // Group events as one sentence
  someoneCreatedChat: { zh: '{owner} 发起了聊天', en: '{owner} started a group chat' },
  someoneCreatedChatAndInvited: {
    zh: '{owner} 发起群聊，并邀请 {members} 加入群组',
    en: '{owner} started a group chat and invited {members} to the group',
  },
  someoneJoinedChat: { zh: '{joiner} 加入了聊天', en: '{joiner} joined chat' },
  someoneInvitedToChat: {
    zh: '{operator} 邀请 {joiner} 加入了聊天，新成员入群可查看所有历史消息',
    en: '{operator} invited {joiner} to join the chat, new member can view all chat history',
  },
  someoneJoinedChatWithHistory: {
    zh: '{joiner} 加入了聊天，新成员入群可查看所有历史消息',
    en: '{joiner} joined the chat, new member can view all chat history',
  },
  someoneJoinedChatByCode: {
    zh: '{joiner} 通过扫描 {fromName} 分享的二维码加入群组，新成员入群可查看所有历史消息',
    en: '{joiner} joined the group chat by scanning the QR code shared by {fromName}, new member can view all chat history',
  },
  someoneLeftChat: { zh: '{leaver} 退出了群组', en: '{leaver} left the group chat' },
  someoneRemovedFromChat: { zh: '{leaver} 被移出了聊天', en: '{leaver} were removed from this chat' },
  someoneRemovedFromChatBy: {
    zh: '{operator} 将 {leaver} 移出了聊天',
    en: '{operator} removed {leaver} from the chat',
  },
  someoneEnabledMuteAll: { zh: '{manager} 开启了全员禁言', en: '{manager} enabled mute mode' },
  someoneDisabledMuteAll: { zh: '{manager} 关闭了全员禁言', en: '{manager} disabled mute mode' },
  groupChatDismissed: { zh: '该群已被群主解散', en: 'This Chat has been dismissed by the owner' },
  groupChatDismissedBy: { zh: '{owner}已将群组解散', en: '{owner} has dismissed the group chat' },

  // Group events in pieces, with names that can be clicked between them
  quoteStart: { zh: '“', en: '"' },
  quoteEnd: { zh: '”', en: '"' },
  startedGroupChat: { zh: '创建了群聊', en: ' started the group chat' },
  andInvited: { zh: '，并邀请', en: ', and invited ' },
  toJoin: { zh: '加入群聊', en: ' to join the chat' },
  invited: { zh: '邀请', en: ' invited ' },
  toJoinAndViewAll: {
    zh: '加入群组，新成员入群可查看所有历史消息',
    en: ' to join the chat, new member can view all chat history',
  },
  joinedByScanning: { zh: '通过扫描', en: ' joined the group chat by scanning the QR code shared by ' },
  joinedByScanningEnd: {
    zh: '分享的二维码加入群组，新成员入群可查看所有历史消息',
    en: ', new member can view all chat history',
  },
  removed: { zh: '将', en: ' removed ' },
  fromChat: { zh: '移出了群组', en: ' from this chat' },
  leftGroupChat: { zh: '退出了群组', en: ' left the group chat' },
  dismissedGroupChat: { zh: '已将群组解散', en: ' has dismissed the group chat' },
  enabledMuteAll: { zh: '开启了全员禁言', en: ' enabled mute mode' },
  disabledMuteAll: { zh: '关闭了全员禁言', en: ' disabled mute mode' },
} as const;
