/** The main pages, which the bottom tab bar opens. */
export const mainTabs = [
  {
    name: '订单',
    field: 'order',
    path: '/',
    icon: 'icon-order-o',
    icon_active: 'icon-order',
    badge_field: '',
  },
  {
    name: '拣货',
    field: 'pick',
    path: '/pick/list',
    icon: 'icon-pick-o',
    icon_active: 'icon-pick',
    badge_field: '',
  },
  {
    name: '消息',
    field: 'message',
    path: '/message',
    icon: 'icon-message-o',
    icon_active: 'icon-message',
    badge_field: 'unread',
  },
  {
    name: '数据',
    field: 'report',
    path: '/report',
    icon: 'icon-report-o',
    icon_active: 'icon-report',
    badge_field: '',
  },
  { name: '我的', field: 'my', path: '/my', icon: 'icon-my-o', icon_active: 'icon-my', badge_field: '' },
]

/**
 * Built once when the module loads, in the order of `mainTabs`, so an index here fits the same
 * index there: '/message' is at 2 in both. Compare whole paths, because '/' is a prefix of all the
 * others.
 */
export const tabPaths = mainTabs.map((tab) => tab.path)
