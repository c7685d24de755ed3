/** The main frame around the screens: navigation, transfers, personal menu, enterprise switch, chat links from outside. */
export const frame = {
  // Personal menu
  myCard: { zh: '我的名片', en: 'My personal card' },
  settings: { zh: '设置', en: 'Settings' },
  feedback: { zh: '意见反馈', en: 'Feedback' },
  contactUs: { zh: '联系我们', en: 'Contact us' },
  logout: { zh: '退出登录', en: 'Log Out' },
  logoutConfirm: {
    zh: '确定退出登录？退出后将无法接收消息',
    en: 'Are you sure to log out? After exiting, you will not be able to receive messages',
  },
  rememberChoice: { zh: '记住我的选择', en: 'Remember my choice' },

  // Feedback
  enterFeedback: { zh: '请输入反馈内容', en: 'Please enter your feedback' },
  contactInformation: { zh: '联系方式', en: 'Contact information' },
  enterContactInformation: { zh: '请输入联系方式', en: 'Please enter your contact' },
  commit: { zh: '提交', en: 'Commit' },
  feedbackContentRequired: { zh: '请输入您的意见或建议', en: 'Please enter your suggestion' },
  feedbackSuccess: { zh: '提交成功，感谢您的支持', en: 'Successful submission, thank you for your support' },
  feedbackFailed: { zh: '提交失败，请重试', en: 'Submit failed, please retry' },

  // Transfer panel
  fileTransfer: { zh: '文件传输', en: 'Files transfer' },
  clearAll: { zh: '全部清除', en: 'Clear All' },
  waitForUpload: { zh: '准备上传', en: 'Waiting' },
  waitForDownload: { zh: '准备下载', en: 'Waiting' },
  uploading: { zh: '正在上传', en: 'Uploading' },
  downloading: { zh: '下载中...', en: 'Downloading...' },
  canceled: { zh: '已取消', en: 'Canceled' },
  downloadFolderNotFound: { zh: '下载失败，请检查目录是否存在 ', en: 'Download failed, no such directory : ' },

  // Enterprise switch
  switchEnterprise: { zh: '切换企业', en: 'Switch Enterprise' },
  switchTo: { zh: '切换到', en: 'Switch to' },
  selectEnterpriseFirst: { zh: '请先选择企业', en: 'Please select an enterprise' },
  alreadyCurrentEnterprise: { zh: '该企业为当前企业', en: 'Selected enterprise is current enterprise' },
  switchEnterpriseFailed: { zh: '企业切换失败，请稍后重试', en: 'Enterprise switch failed, please try again later' },
  invalidRouteError: {
    zh: '企业路由配置有问题，请联系管理员确认',
    en: 'Invalid Route Config, please contact the administrator',
  },
  switchNeedsRegistration: {
    zh: '设备未在选择企业注册，请重新登录，在选择企业下注册设备',
    en: 'The device is not registered in the selected enterprise. Please log in again to register the device under the selected enterprise',
  },
  switchDeviceNotRegistered: {
    zh: '当前设备在选择企业未被注册，无法切换到该企业',
    en: 'The current device is  not registered in the selected enterprise and cannot be switched to that enterprise',
  },
  switchDeviceDisabled: {
    zh: '当前设备在选择企业被禁用，无法切换到该企业',
    en: 'The current device is disabled in the selected enterprise and cannot be switched to that enterprise',
  },
  switchDeviceInReview: {
    zh: '当前设备在选择企业正在审核中，无法切换到该企业',
    en: 'The current device is being reviewed by the selected enterprise and cannot be switched to that enterprise',
  },
  switchDeviceRejected: {
    zh: '当前设备审批在选择企业被拒绝，无法切换到该企业',
    en: 'The current device approval is rejected in the selected enterprise and cannot be switched to that enterprise',
  },
  registerAgain: { zh: '重新注册', en: 'Re-register' },
  loginAgain: { zh: '重新登录', en: 'Re-login' },

  // Forced sign-out
  loginInformationInvalid: { zh: '登录信息失效，请重新登录', en: 'Login information invalid, please log in again' },
  currentDeviceUnbound: {
    zh: '当前设备被解绑，请重新登录注册',
    en: 'The current device has been unbound, please log in and register again',
  },
  currentDeviceDisabled: {
    zh: '当前设备被禁用，请联系管理员',
    en: 'The current device is disabled, please contact the administrator',
  },
  currentDeviceBlacklisted: {
    zh: '当前设备被拉黑，请联系管理员',
    en: 'The current device has been blacklisted, please contact the administrator',
  },
  currentDeviceNotAvailable: { zh: '当前设备不可用，请联系管理员', en: 'The current device is not available' },

  // Assistant panel
  aiAssistant: { zh: 'AI助理', en: 'AI Agent' },
  noMicrophoneAccess: {
    zh: '无麦克风权限，请到系统设置中开启',
    en: 'No microphone permission, please turn it on in system settings.',
  },

  // Toasts
  errorOccurred: { zh: '出错了，请稍后重试', en: 'An error occurred. Please try again later' },
  imageUploadFailed: {
    zh: '上传失败，请重试。图片可能过大，或本地文件不存在',
    en: 'Upload failed, please try again. Local path does not exist or the image is too large',
  },

  // Conversations opened by a link from outside
  linkPrivateChatConfirm: {
    zh: '确定要和{userName}发起聊天?',
    en: 'Confirm to initiate a chat with {userName}?',
  },
  linkGroupChatConfirm: {
    zh: '是否打开群聊{channelName}?',
    en: 'Do you want to open group chat {channelName}?',
  },
  linkInformationMissing: {
    zh: '缺少必要的信息，无法与对方发起聊天。',
    en: 'Lack of necessary information to initiate a chat with the other party.',
  },
  linkChatNotFound: {
    zh: '未找到对应的聊天，将无法发起聊天。',
    en: 'No corresponding chat was found, the chat cannot be initiated.',
  },
  linkChatWithYourself: {
    zh: '不可与自己发起聊天。',
    en: 'Do not initiate conversations with yourself.',
  },
  linkAccountsDiffer: {
    zh: '两端登录账号不一致，请确保登录同一账号后再重试。',
    en: 'The login accounts on both ends are inconsistent. Please make sure to log in to the same account and try again.',
  },
  linkEnterprisesDiffer: {
    zh: '两端登录企业不一致，请确保登录同一企业后再重试。',
    en: 'The login enterprises on both ends are inconsistent. Please make sure to log in to the same enterprise before trying again.',
  },
  gotIt: { zh: '知道了', en: 'Got it' },
  okayISee: { zh: '好的，知道了', en: 'Okay, I see' },
} as const;
