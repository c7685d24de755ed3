/**
 * Holds the texts for writing, sending and forwarding messages, Chinese and English under one key.
 * `as const` keeps the literal texts in the types, from which the accepted values are derived:
 * `selectedChatCount` with `chatCount` 2 and `chatCountLimit` 9 reads "(2/9)", and with either
 * left out it keeps its braces. Values go in as they are given, so `size` in `uploadTooLarge` must
 * bring its unit. The limit in `tooManyForwardTargets` is instead written out as a word in both
 * languages, so a different limit means editing both texts.
 */
export const composer = {
  // The editor and its tools
  enterMessage: { zh: '在此输入消息', en: 'Enter a message' },
  allMembersMuted: { zh: '频道已开启全员禁言', en: 'All members of this group are muted' },
  enterComment: {
    zh: '请在此输入评论，{sendKey}发送',
    en: 'Please enter a comment here, press {sendKey} to send it',
  },
  sendEmoji: { zh: '表情', en: 'Emoji' },
  sendImage: { zh: '发送图片', en: 'Send Image' },
  sendFile: { zh: '发送文件', en: 'Send File' },
  screenshotTitle: { zh: '截屏（{screenshot}）', en: 'Screenshot({screenshot})' },
  hideWindowForScreenshot: { zh: '截屏时隐藏窗口', en: 'Hide when taking screenshot' },
  send: { zh: '发送', en: 'Send' },
  newLine: { zh: '换行', en: 'New line' },
  sendButton: { zh: '发送(S)', en: 'Send(S)' },
  sendMessages: { zh: '发送消息', en: 'Send messages' },

  // Whispers, burning after reading, replies
  whisperTo: { zh: '悄悄话发送给：', en: 'Whisper to: ' },
  burnAfterReadingTo: { zh: '阅后即焚 | 消息发送给：', en: 'Burn after reading | Message sent to: ' },
  noFilesInWhispers: { zh: '悄悄话不支持发送图片或文件', en: 'Whispering does not support images or files' },
  noFilesBurnAfterReading: {
    zh: '阅后即焚不支持发送图片或文件',
    en: 'Burning after reading does not support images or files',
  },
  noFilesInReplies: { zh: '消息回复不支持发送图片或文件', en: 'Replying does not support images or files' },

  // Sending files
  dragHereToSend: { zh: '拖拽至这里发送', en: 'Drag here to send' },
  selectFileToSend: { zh: '请选择要发送的文件', en: 'Please select a file to send' },
  uploadTooLarge: { zh: '上传文件大小不能超过{size}', en: 'Uploaded files cannot exceed {size}' },
  foldersNotSupported: { zh: '不支持发送文件夹，请检查', en: 'Sending folders is not supported, please check' },
  cannotSendBlankMessage: { zh: '不能发送空白消息', en: 'Cannot send blank messages' },
  sendFailed: { zh: '发送失败', en: 'Send Failed' },

  // Forwarding
  forward: { zh: '转发', en: 'Forward' },
  oneByOneForward: { zh: '逐条转发', en: 'One-By-One Forward' },
  mergeForward: { zh: '合并转发', en: 'Combine and Forward' },
  mergeFavorites: { zh: '合并收藏', en: 'Merge Favorites' },
  sendTo: { zh: '发送给', en: 'Send To' },
  sendSeparatelyTo: { zh: '分别发送给', en: 'Send separately to' },
  selectedChatCount: { zh: '({chatCount}/{chatCountLimit})', en: '({chatCount}/{chatCountLimit})' },
  recentChats: { zh: '最近聊天', en: 'Recent Chats' },
  privateChat: { zh: '私聊', en: 'Private Chat' },
  groupChat: { zh: '群聊', en: 'Group Chat' },
  contactPersons: { zh: '联系人', en: 'Contacts' },
  fileTransferAssistant: { zh: '文件传输助手', en: 'File Transfer' },
  relatedMessages: { zh: '{count}条相关聊天消息', en: '{count} related messages' },
  searchGroupMember: { zh: '搜索群成员', en: 'Search group member' },
  showMore: { zh: '更多', en: 'More ' },
  collapse: { zh: '收起', en: 'Collapse' },
  tooManyForwardTargets: { zh: '单次转发不能超过九个人', en: 'Can not forward more than nine  chat per time' },
  forwarded: { zh: '已转发', en: 'Forwarded' },
  forwardFailed: { zh: '转发失败', en: 'Forward failed' },
  recordsForwardedOneByOne: {
    zh: '[逐条转发]{name}的聊天记录',
    en: "[OneByone Forward]{name}'s chat record",
  },
  recordsForwardedMerged: {
    zh: '[合并转发]{name}的聊天记录',
    en: "[Merge Forward]{name}'s chat record",
  },
} as const;
