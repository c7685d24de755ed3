/** The network and service alerts; the main frame joins a subject, a state and an advice to one sentence. */
export const network = {
  abnormalNetworkOrServiceAccess: { zh: '网络或服务访问异常', en: 'Abnormal network or service access' },
  netTimeout: { zh: '网络请求超时', en: 'Network request timeout' },
  client_network_disconnect: {
    zh: '当前网络已断开，请检查您的网络设置。',
    en: 'The current network has been disconnected. Please check your network settings.',
  },
  client_network_unavailable: {
    zh: '当前网络异常，请切换到良好的网络下。',
    en: 'The current network is abnormal. Please switch to a good network.',
  },
  client_network_instability: {
    zh: '当前网络不稳定，请切换到良好的网络下。',
    en: 'The current network is unstable. Please switch to a good network.',
  },
  chat_list: { zh: '沟通列表', en: 'Communication List' },
  chat_msg_list: { zh: '沟通消息', en: 'Communication messages' },
  try_again_later: { zh: '稍后重试', en: 'Try again later' },
  try_again: { zh: '请重试', en: 'Try again' },
  service_access_fail: { zh: '服务访问失败', en: 'Service access failed' },
  service_busy: { zh: '服务繁忙', en: 'Service busy' },
  service_unstable: { zh: '服务不稳定', en: 'Unstable service' },
  service_disconnected: { zh: '服务连接已断开', en: 'Service connection disconnected' },
  service_connect_fail: { zh: '服务连接失败', en: 'Service connection failed' },
  service_connect_timeout: { zh: '服务连接超时', en: 'Service connection timeout' },
  request_timeout: { zh: '请求超时', en: 'Request timeout' },
  request_fail: { zh: '请求失败', en: 'Request failed' },
  update_request_timeout: { zh: '更新超时', en: 'Update timeout' },
  update_request_fail: { zh: '更新失败', en: 'Update failed' },
  local_save_fail: { zh: '本地存储失败', en: 'Local storage failure' },
  again_login_or_contact_admin: {
    zh: '请重新登录或联系管理员',
    en: 'Please log in again or contact the administrator',
  },
  again_login: { zh: '请重新登录', en: 'Please log in again' },
  identity_invalid: { zh: '身份认证失效', en: 'Identity authentication failure' },
} as const;
