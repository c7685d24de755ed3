export const settings = {
  // Account
  myAccount: { zh: '我的账号', en: 'My Account' },
  accountAndSecurity: { zh: '账号与安全', en: 'Account and Security' },
  accountAndSecurityDescription: {
    zh: '当前应用支持密码登录和验证码登录。为保障账号安全和隐私，建议定期修改密码。',
    en: 'The current application supports password login and verification code login. To ensure the security and privacy of your account, it is recommended to regularly change your password.',
  },
  back: { zh: '返回', en: 'Back' },

  // General
  general: { zh: '通用', en: 'General' },
  appearance: { zh: '外观', en: 'Appearance' },
  moonWhite: { zh: '皓月白', en: 'Moon White' },
  ecologicalGreen: { zh: '生态绿', en: 'Eco Green' },
  obsidianBlack: { zh: '曜石黑', en: 'Obsidian Black' },
  followSystem: { zh: '跟随系统', en: 'Follow System' },
  followSystemHint: {
    zh: '外观随系统设置自动切换',
    en: 'Match the appearance to the system settings',
  },
  displayLanguage: { zh: '显示语言', en: 'Display Language' },
  language: { zh: '语言', en: 'Language' },
  runAtBoot: { zh: '开机时自动启动', en: 'Run Tessaly when PC boots' },
  automaticFileDownload: { zh: '文件自动下载', en: 'Automatic File Download' },
  automaticFileDownloadHint: {
    zh: '24小时内，且小于20M的文件可自动下载',
    en: 'Files smaller than 20M can be automatically downloaded within 24 hours',
  },
  openFolder: { zh: '打开文件夹', en: 'Open Folder' },
  changeFolder: { zh: '更改存储路径', en: 'Change storage path' },

  // Clearing caches
  clearCache: { zh: '清除缓存', en: 'Clear cache' },
  clearAllCache: { zh: '清除全部缓存', en: 'Clear all cache' },
  clearAllCacheHint: {
    zh: '清除本地设置、头像缓存、通讯录、消息、频道、轻应用和web缓存，需重新登录',
    en: 'Clear local settings, avatar cache, contacts, messages, channels, light apps, and web cache. Need to re-login',
  },
  clearAllCacheQuestion: { zh: '确定清除全部缓存？', en: 'Sure to clear all cache?' },
  clearAllCacheWarning: {
    zh: '将清除本地设置、头像缓存、通讯录、消息、频道、轻应用等本地数据以及web缓存。清除后将退出登录，请谨慎操作。',
    en: 'Clearing local settings, avatar cache, contacts, messages, channels, light apps, and other local storage data as well as web cache. You will be logged out after clearing, proceed with caution.',
  },
  clearWebCache: { zh: '清除web缓存', en: 'Clear web cache' },
  clearWebCacheHint: {
    zh: '清除web缓存，包括cookie和临时文件',
    en: 'Clear web cache, including cookies and temporary file.',
  },
  clearWebCacheQuestion: { zh: '确定清除web缓存？', en: 'Sure to clear web cache?' },
  clearWebCacheWarning: {
    zh: '将清除web缓存，包括cookie和临时文件。',
    en: 'Clearing web cache, including cookies and temporary file data.',
  },
  webCacheCleared: { zh: 'web缓存清除成功', en: 'Web cache cleared successfully' },
  clearingCache: {
    zh: '正在清除缓存，请勿进行其他操作',
    en: 'Cache clearing in progress. Please avoid any other operations.',
  },

  // Notifications
  messageNotification: { zh: '消息通知', en: 'Message Notification' },
  messageAlerts: { zh: '消息提醒', en: 'Message Alerts' },
  flashingReminder: { zh: '闪烁提醒', en: 'Flashing reminder' },
  popUpReminder: { zh: '弹窗提醒', en: 'Pop-up reminder' },

  // Shortcut keys
  shortcutKeys: { zh: '快捷键', en: 'Shortcut keys' },
  shortcuts: { zh: '快捷键', en: 'Shortcuts' },
  screenshot: { zh: '截屏', en: 'Screenshot' },
  takeScreenshot: { zh: '截取屏幕', en: 'Take Screenshot' },
  showHideTessaly: { zh: '显示/隐藏Tessaly', en: 'Show/Hide Tessaly' },
  clickToSetShortcut: { zh: '点击设置快捷键', en: 'Click to set shortcut' },
  pressShortcut: { zh: '请按下快捷键', en: 'Press shortcut you want' },
  shortcutTaken: { zh: '该快捷键已被占用', en: 'This shortcut is already taken' },
  restoreDefaultSettings: { zh: '恢复默认设置', en: 'Restore default settings' },

  // Updates
  softwareUpdates: { zh: '软件更新', en: 'Software updates' },
  newVersion: { zh: '新版本', en: 'New version' },
  newVersionFound: { zh: '发现新版本', en: 'New version found' },
  latestVersion: { zh: '当前已是最新版本', en: 'It is the latest version' },
  upToDate: { zh: '当前版本为最新，暂无可用更新', en: 'Tessaly is up to date' },
  checkUpdate: { zh: '检查更新', en: 'Update' },
  checkingUpdate: { zh: '正在检查更新', en: 'Checking for updates' },
  updateNow: { zh: '立即更新', en: 'Update Now' },
  remindNextTime: { zh: '下次提醒', en: 'Remind next time' },
  newVersionAvailable: { zh: '新版本 {version} 可以更新', en: 'New version {version} is available' },
  downloadProgress: {
    zh: '已下载 {percentage} %，请勿关闭窗口',
    en: "Downloaded {percentage} %, please don't close the window",
  },
  newVersionDownloaded: { zh: '新版本 {version} 准备就绪', en: 'New version {version} download completed' },
  installAndRestart: { zh: '安装并重启', en: 'Install and Relaunch' },
  later: { zh: '稍后', en: 'Later' },
  installing: { zh: '正在安装', en: 'Installing' },
  versionUpdateError: { zh: '版本更新出错', en: 'Version update error' },
  thisUpdate: { zh: '本次更新：', en: 'This Update:' },
  updateDetails: { zh: '更新详情', en: 'Update details' },
  ok: { zh: '好的', en: 'OK' },
  userExperienceProgram: { zh: '用户体验计划', en: 'User Experience Program' },
  joinUserExperienceProgram: { zh: '加入用户体验计划', en: 'Join the User Experience Program' },
  joinUserExperienceProgramHint: {
    zh: '勾选后加入高级体验计划，抢先体验新功能',
    en: 'Check to join the advanced experience plan and experience new features first',
  },

  // About
  aboutTessaly: { zh: '关于Tessaly', en: 'About Tessaly' },
  appName: { zh: 'Tessaly', en: 'Tessaly' },
} as const;
