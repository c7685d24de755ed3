export const serviceChannels = {
  service_number_title: { zh: '服务频道', en: 'Service channel' },
  service_number_sub_title: {
    zh: '欢迎关注服务频道，获取专属线上服务',
    en: 'Welcome to follow the service account for exclusive online services',
  },
  followed_service_number_title: { zh: '关注的服务频道', en: 'Followed service channel' },
  all_service_number_title: { zh: '全部服务频道', en: 'All service channels' },
  follow_service_number_btn: { zh: '关注服务频道', en: 'Follow service channels' },
  cancel_service_number_btn: { zh: '取消关注', en: 'Unfollow' },
  no_followed_service_number_channels: {
    zh: '暂无关注服务频道',
    en: 'There are currently no followed service channels',
  },
  no_service_number_channels: { zh: '暂无服务频道', en: 'There are currently no service channels available' },
  cannot_access_service_number_chanel: {
    zh: '客服不能进入服务号频道，请到客服群',
    en: 'Customer service cannot access the service account channel. Please go to the customer service group',
  },
  already_followed: { zh: '已关注', en: 'Followed' },
} as const;
