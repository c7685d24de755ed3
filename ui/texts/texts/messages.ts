export const messages = {
  // Kinds of messages
  textMsg: { zh: '文本消息', en: 'text message' },
  chatMessage: { zh: '消息', en: 'message' },
  image: { zh: '图片', en: 'Image' },
  sendedPhoto: { zh: '图片', en: 'image' },
  video: { zh: '视频', en: 'Video' },
  audio: { zh: '语音', en: 'Audio' },
  channel_list_voice_msg: { zh: '语音', en: 'Voice message' },
  file: { zh: '文件', en: 'File' },
  link: { zh: '链接', en: 'Link' },
  comment: { zh: '回复', en: 'Reply' },
  newMsg: { zh: '新消息', en: 'New Message' },
  channel_list_merge_forward: { zh: '合并转发', en: 'Chat History' },
  whisper_msg: { zh: '悄悄话', en: 'Whisper' },
  burn_after_reading_msg: { zh: '阅后即焚', en: 'Burn after reading' },
  burn_after_read_title: { zh: '阅后即焚消息', en: 'Burn after reading message' },
  supervise_msg: { zh: '督办消息', en: 'Supervisory Message' },
  daily_report_msg: { zh: '每日要情消息', en: 'Daily Report Message' },

  // The message list
  comeon_today: { zh: '今天也要加油！', en: 'Have a great day!' },
  loadingChatInfo: { zh: '聊天信息加载中', en: 'Chat messages loading' },
  connecting: { zh: '连接中', en: 'Connecting' },
  bottom_notice_num: { zh: '{count} 条新消息', en: '{count} new message(s)' },
  uploaded: { zh: '已上传', en: 'Uploaded' },
  continueSend: { zh: '继续发送', en: 'Continue sending' },
  sendFailedAndTryLater: { zh: '发送失败，请稍后再试', en: 'Send Failed, please try again later' },
  no_permission_to_chat: { zh: '没有权限发起聊天', en: 'No permission to initiate chat' },
  not_repeatable_at_group_members: { zh: '不能重复@', en: 'The same person cannot be mentioned twice' },

  // Read states. In groups the number of members is put before the text.
  allRead: { zh: '全部已读', en: 'All read' },
  groupUnRead: { zh: '人未读', en: ' unread' },
  unRead: { zh: '未读', en: 'unread' },
  read: { zh: '已读', en: 'read' },
  already_read: { zh: '已阅读', en: 'Read' },

  // The menu of a message
  recall: { zh: '撤回', en: 'Recall' },
  recallFaild: { zh: '撤回失败', en: 'Recall Failed' },
  recalledError: {
    zh: '发送时间超过2分钟的消息，不能被撤回',
    en: 'Messages sent more than 2 minutes ago cannot be recalled',
  },
  MultipleSelection: { zh: '多选', en: 'Select Multiple' },
  multiple_forwarding_limit: { zh: '最多选择50条消息', en: 'Select up to 50 messages' },
  saveAs: { zh: '另存为', en: 'Save As' },
  showInFinder: { zh: '在文件夹中显示', en: 'Show in Folder' },
  ai_assistance: { zh: '问AI助理', en: 'Ask AI Agent' },
  favorite_max_limit_exceeded: { zh: '收藏数量已达到上限', en: 'The maximum number of collections has been reached' },

  // Recalled messages
  you: { zh: '你', en: 'You' },
  recalledOneMsg: { zh: '{recaller}撤回了一条消息', en: '{recaller} recalled a message' },
  recalledOneGroupAnnouncement: { zh: '{recaller}撤回了一条群公告', en: '{recaller} recalled a group announcement' },
  reedit: { zh: '重新编辑', en: 'Re-edit' },
  messagehasRecalled: { zh: '该消息已被撤回', en: 'The message has been recalled' },
  msg_has_been_recalled: { zh: '消息已被撤回', en: 'Message has been recalled' },

  // Replies. The title of a comment is made of the label, a name, the genitive and a kind of message.
  reply_details: { zh: '回复详情', en: 'Reply details' },
  reply_msgs: { zh: '回复', en: 'Replies' },
  commentLabel: { zh: '评论了：', en: 'Commented:' },
  "'s": { zh: '的', en: "'s " },

  // Cards
  file_size: { zh: '文件大小：{size}', en: 'File size: {size}' },
  download_file: { zh: '下载文件', en: 'Download file' },
  do_not_repeat_download: {
    zh: '该文件已存在下载任务，请勿重复下载',
    en: 'The file already has a download task. Please do not download again',
  },
  click_to_view: { zh: '点击查看', en: 'Click to view' },
  only_you: { zh: '仅你可见', en: 'Only visible to you' },
  view_details: { zh: '查看详情', en: 'View details' },
  handleWithMobileApp: { zh: '请在手机端处理', en: 'Please deal with it on the Tessaly mobile client' },
  not_support_yet: { zh: '桌面端暂不支持，请到移动端处理', en: 'Not supported yet. Please handle on mobile.' },
  power_by_ai: { zh: '由AI提供支持', en: 'Powered by AI' },

  // Daily report
  daily_report: { zh: '每日要情', en: 'Daily Report' },
  morning: { zh: '上午', en: 'Morning' },
  afternoon: { zh: '下午', en: 'Afternoon' },
  evening: { zh: '晚上', en: 'Evening' },
  view_daily_report: { zh: '查看每日要情', en: 'View daily report' },

  // Supervised task
  supervisory_task: { zh: '督办任务', en: 'Supervisory Task' },
  task_name: { zh: '任务名称', en: 'Task Name' },
  task_content: { zh: '事项内容', en: 'Task Details' },
  executor: { zh: '责任人', en: 'Responsible Person' },
  date_of_assignment: { zh: '交办日期', en: 'Assignment Date' },
  deadline: { zh: '限办日期', en: 'Due Date' },
  view_supervise_details: { zh: '查看督办详情', en: 'View task details' },
  task_name_empty: { zh: '任务名称不能为空', en: 'Task name cannot be empty' },
  task_content_empty: { zh: '事项内容不能为空', en: 'Task details cannot be empty' },
  executor_empty: { zh: '责任人不能为空', en: 'Responsible person cannot be empty' },
  date_of_assignment_empty: { zh: '交办日期不能为空', en: 'Assignment date cannot be empty' },
  deadline_empty: { zh: '限办日期不能为空', en: 'Due date cannot be empty' },
  dates_invalid: { zh: '限办日期不可早于交办日期', en: 'Due date cannot be earlier than assignment date' },

  // Group events as one sentence
  anyoneCreatedChat: { zh: '{owner} 发起了聊天', en: '{owner} started a group chat' },
  anyoneCreatedChatNew: {
    zh: '{owner} 发起群聊，并邀请 {members} 加入群组',
    en: '{owner} started a group chat and invited {members} to the group',
  },
  anyoneJoinedChat: { zh: '{joiner} 加入了聊天', en: '{joiner} joined chat' },
  anyoneJoinedChatNew: {
    zh: '{operater} 邀请 {joiner} 加入了聊天，新成员入群可查看所有历史消息',
    en: '{operater} invited {joiner} to join the chat, new member can view all chat history',
  },
  anyoneJoinedChatNew2: {
    zh: '{joiner} 加入了聊天，新成员入群可查看所有历史消息',
    en: '{joiner} joined the chat, new member can view all chat history',
  },
  joinGroupChatByCode: {
    zh: '{joiner} 通过扫描 {fromName} 分享的二维码加入群组，新成员入群可查看所有历史消息',
    en: '{joiner} joined the group chat by scanning the QR code shared by {fromName}, new member can view all chat history',
  },
  anyoneQuitedChat: { zh: '{quiter} 退出了群组', en: '{quiter} left the group chat' },
  anyoneRemovedChat: { zh: '{quiter} 被移出了聊天', en: '{quiter} were removed from this chat' },
  anyoneRemovedChatNew: { zh: '{operater} 将 {quiter} 移出了聊天', en: '{operater} removed {quiter} from the chat' },
  anyoneOpenSlient: { zh: '{manager} 开启了全员禁言', en: '{manager} enabled mute mode' },
  anyoneOffSlient: { zh: '{manager} 关闭了全员禁言', en: '{manager} disabled mute mode' },
  groupChatDismissed: { zh: '该群已被群主解散', en: 'This Chat has been dismissed by the owner' },
  groupChatDismissedNew: { zh: '{owner}已将群组解散', en: '{owner} has dismissed the group chat' },

  // Group events in pieces, with names that can be clicked between them
  quoteStart: { zh: '“', en: '"' },
  quoteEnd: { zh: '”', en: '"' },
  create_group_chat: { zh: '创建了群聊', en: ' started the group chat' },
  and_invited: { zh: '，并邀请', en: ', and invited ' },
  to_join: { zh: '加入群聊', en: ' to join the chat' },
  invited: { zh: '邀请', en: ' invited ' },
  join_and_view_all: {
    zh: '加入群组，新成员入群可查看所有历史消息',
    en: ' to join the chat, new member can view all chat history',
  },
  join_by_scan: { zh: '通过扫描', en: ' joined the group chat by scanning the QR code shared by ' },
  join_by_scan_end: {
    zh: '分享的二维码加入群组，新成员入群可查看所有历史消息',
    en: ', new member can view all chat history',
  },
  remove_someone: { zh: '将', en: ' removed ' },
  out_of_chat: { zh: '移出了群组', en: ' from this chat' },
  exit_group_chat: { zh: '退出了群组', en: ' left the group chat' },
  dismiss_chat: { zh: '已将群组解散', en: ' has dismissed the group chat' },
  enable_mute_all: { zh: '开启了全员禁言', en: ' enabled mute mode' },
  disable_mute_all: { zh: '关闭了全员禁言', en: ' disabled mute mode' },
} as const;
