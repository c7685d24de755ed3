/** The network and service alerts; the main frame joins a subject, a state and an advice to one sentence. */
export const network = {
  abnormalNetworkOrServiceAccess: { zh: '网络或服务访问异常', en: 'Abnormal network or service access' },
  networkTimeout: { zh: '网络请求超时', en: 'Network request timeout' },
  networkDisconnected: {
    zh: '当前网络已断开，请检查您的网络设置。',
    en: 'The current network has been disconnected. Please check your network settings.',
  },
  networkAbnormal: {
    zh: '当前网络异常，请切换到良好的网络下。',
    en: 'The current network is abnormal. Please switch to a good network.',
  },
  networkUnstable: {
    zh: '当前网络不稳定，请切换到良好的网络下。',
    en: 'The current network is unstable. Please switch to a good network.',
  },
  chatList: { zh: '沟通列表', en: 'Communication List' },
  chatMessages: { zh: '沟通消息', en: 'Communication messages' },
  tryAgainLater: { zh: '稍后重试', en: 'Try again later' },
  tryAgain: { zh: '请重试', en: 'Try again' },
  serviceAccessFailed: { zh: '服务访问失败', en: 'Service access failed' },
  serviceBusy: { zh: '服务繁忙', en: 'Service busy' },
  serviceUnstable: { zh: '服务不稳定', en: 'Unstable service' },
  serviceDisconnected: { zh: '服务连接已断开', en: 'Service connection disconnected' },
  serviceConnectionFailed: { zh: '服务连接失败', en: 'Service connection failed' },
  serviceConnectionTimeout: { zh: '服务连接超时', en: 'Service connection timeout' },
  requestTimeout: { zh: '请求超时', en: 'Request timeout' },
  updateTimeout: { zh: '更新超时', en: 'Update timeout' },
  updateFailed: { zh: '更新失败', en: 'Update failed' },
  localStorageFailed: { zh: '本地存储失败', en: 'Local storage failure' },
  pleaseLoginAgainOrContactAdministrator: {
    zh: '请重新登录或联系管理员',
    en: 'Please log in again or contact the administrator',
  },
  pleaseLoginAgain: { zh: '请重新登录', en: 'Please log in again' },
  identityInvalid: { zh: '身份认证失效', en: 'Identity authentication failure' },
} as const;
