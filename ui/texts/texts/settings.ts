export const settings = {
  // Account
  my_account: { zh: '我的账号', en: 'My Account' },
  account_and_security: { zh: '账号与安全', en: 'Account and Security' },
  account_and_security_description: {
    zh: '当前应用支持密码登录和验证码登录。为保障账号安全和隐私，建议定期修改密码。',
    en: 'The current application supports password login and verification code login. To ensure the security and privacy of your account, it is recommended to regularly change your password.',
  },
  navBack: { zh: '返回', en: 'Back' },

  // General
  general: { zh: '通用', en: 'General' },
  appearance: { zh: '外观', en: 'Appearance' },
  skin_moon_white: { zh: '皓月白', en: 'Moon White' },
  skin_ecological_green: { zh: '生态绿', en: 'Eco Green' },
  obsidian_black: { zh: '曜石黑', en: 'Obsidian Black' },
  follow_system: { zh: '跟随系统', en: 'Follow System' },
  follow_system_introduction: {
    zh: '外观随系统设置自动切换',
    en: 'Match the appearance to the system settings',
  },
  display_language: { zh: '显示语言', en: 'Display Language' },
  language: { zh: '语言', en: 'Language' },
  runWhenBoots: { zh: '开机时自动启动', en: 'Run Tessaly when PC boots' },
  automaticFileDownload: { zh: '文件自动下载', en: 'Automatic File Download' },
  openAutomaticFileDownload: {
    zh: '24小时内，且小于20M的文件可自动下载',
    en: 'Files smaller than 20M can be automatically downloaded within 24 hours',
  },
  openFolder: { zh: '打开文件夹', en: 'Open Folder' },
  changeFolder: { zh: '更改存储路径', en: 'Change storage path' },

  // Clearing caches
  clear_cache: { zh: '清除缓存', en: 'Clear cache' },
  clear_all_cache: { zh: '清除全部缓存', en: 'Clear all cache' },
  clear_all_cache_notice: {
    zh: '清除本地设置、头像缓存、通讯录、消息、频道、轻应用和web缓存，需重新登录',
    en: 'Clear local settings, avatar cache, contacts, messages, channels, light apps, and web cache. Need to re-login',
  },
  sure_to_clear_all_cache: { zh: '确定清除全部缓存？', en: 'Sure to clear all cache?' },
  clear_all_cache_alert_notice: {
    zh: '将清除本地设置、头像缓存、通讯录、消息、频道、轻应用等本地数据以及web缓存。清除后将退出登录，请谨慎操作。',
    en: 'Clearing local settings, avatar cache, contacts, messages, channels, light apps, and other local storage data as well as web cache. You will be logged out after clearing, proceed with caution.',
  },
  clear_web_cache: { zh: '清除web缓存', en: 'Clear web cache' },
  clear_web_cache_notice: {
    zh: '清除web缓存，包括cookie和临时文件',
    en: 'Clear web cache, including cookies and temporary file.',
  },
  sure_to_clear_web_cache: { zh: '确定清除web缓存？', en: 'Sure to clear web cache?' },
  clear_web_cache_alert_notice: {
    zh: '将清除web缓存，包括cookie和临时文件。',
    en: 'Clearing web cache, including cookies and temporary file data.',
  },
  clear_web_cache_success: { zh: 'web缓存清除成功', en: 'Web cache cleared successfully' },
  cache_clear_alert: {
    zh: '正在清除缓存，请勿进行其他操作',
    en: 'Cache clearing in progress. Please avoid any other operations.',
  },

  // Notifications
  message_notification: { zh: '消息通知', en: 'Message Notification' },
  msgAlert: { zh: '消息提醒', en: 'Message Alerts' },
  flashWinAlert: { zh: '闪烁提醒', en: 'Flashing reminder' },
  popUpAlert: { zh: '弹窗提醒', en: 'Pop-up reminder' },

  // Shortcut keys
  shortcut_keys: { zh: '快捷键', en: 'Shortcut keys' },
  shortcuts: { zh: '快捷键', en: 'Shortcuts' },
  screenshot: { zh: '截屏', en: 'Screenshot' },
  takeScreenshot: { zh: '截取屏幕', en: 'Take Screenshot' },
  show_hide_tessaly: { zh: '显示/隐藏Tessaly', en: 'Show/Hide Tessaly' },
  click_to_set_shortcut: { zh: '点击设置快捷键', en: 'Click to set shortcut' },
  press_the_key_to_set: { zh: '请按下快捷键', en: 'Press shortcut you want' },
  shortcut_key_occupied: { zh: '该快捷键已被占用', en: 'This shortcut is already taken' },
  restore_default_settings: { zh: '恢复默认设置', en: 'Restore default settings' },

  // Updates
  software_updates: { zh: '软件更新', en: 'Software updates' },
  newVersion: { zh: '新版本', en: 'New version' },
  discovering_new_version: { zh: '发现新版本', en: 'New version found' },
  latest_version: { zh: '当前已是最新版本', en: 'It is the latest version' },
  isLatestVersion: { zh: '当前版本为最新，暂无可用更新', en: 'Tessaly is up to date' },
  checkUpdate: { zh: '检查更新', en: 'Update' },
  checkingUpdate: { zh: '正在检查更新', en: 'Checking for updates' },
  updateNow: { zh: '立即更新', en: 'Update Now' },
  remindNextTime: { zh: '下次提醒', en: 'Remind next time' },
  newVersionIsAvailable: { zh: '新版本 {version} 可以更新', en: 'New version {version} is available' },
  upgradeProgressTip: {
    zh: '已下载 {percentage} %，请勿关闭窗口',
    en: "Downloaded {percentage} %, please don't close the window",
  },
  newVersionDonwloaded: { zh: '新版本 {version} 准备就绪', en: 'New version {version} download completed' },
  installAndRestart: { zh: '安装并重启', en: 'Install and Relaunch' },
  doLater: { zh: '稍后', en: 'Later' },
  installing: { zh: '正在安装', en: 'Installing' },
  newVersionUpdateError: { zh: '版本更新出错', en: 'Version update error' },
  releaseNoteTip: { zh: '本次更新：', en: 'This Update:' },
  updatedetails: { zh: '更新详情', en: 'Update details' },
  ok: { zh: '好的', en: 'OK' },
  userExperienceProgram: { zh: '用户体验计划', en: 'User Experience Program' },
  joinTheUserExperienceProgram: { zh: '加入用户体验计划', en: 'Join the User Experience Program' },
  joinTheUserExperienceProgramSubtitle: {
    zh: '勾选后加入高级体验计划，抢先体验新功能',
    en: 'Check to join the advanced experience plan and experience new features first',
  },

  // About
  about_tessaly: { zh: '关于Tessaly', en: 'About Tessaly' },
  appName: { zh: 'Tessaly', en: 'Tessaly' },
} as const;
