export const serviceChannels = {
  serviceChannel: { zh: '服务频道', en: 'Service channel' },
  serviceChannelsWelcome: {
    zh: '欢迎关注服务频道，获取专属线上服务',
    en: 'Welcome to follow the service account for exclusive online services',
  },
  followedServiceChannels: { zh: '关注的服务频道', en: 'Followed service channel' },
  allServiceChannels: { zh: '全部服务频道', en: 'All service channels' },
  followServiceChannels: { zh: '关注服务频道', en: 'Follow service channels' },
  unfollow: { zh: '取消关注', en: 'Unfollow' },
  noFollowedServiceChannels: {
    zh: '暂无关注服务频道',
    en: 'There are currently no followed service channels',
  },
  noServiceChannels: { zh: '暂无服务频道', en: 'There are currently no service channels available' },
  cannotAccessServiceChannel: {
    zh: '客服不能进入服务号频道，请到客服群',
    en: 'Customer service cannot access the service account channel. Please go to the customer service group',
  },
  alreadyFollowed: { zh: '已关注', en: 'Followed' },
} as const;
