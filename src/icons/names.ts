/**
 * Every icon name and its drawing: one of the Tabler icon set, or one of ours from drawings.ts. "strong"
 * means thicker lines, for the current tab.
 */
export const icons: Record<string, string> = {
  // Orders
  'order-confirm': 'clipboard-check', // 确认订单
  'order-picker': 'shopping-bag-check', // 自提完成
  'order-delivery': 'moped', // 配送下单
  'order-delivery-done': 'map-pin-check', // 完成配送
  'order-delivery-resend': 'repeat', // 再次配送
  'order-delivery-cancel-all': 'map-pin-x', // 取消配送
  'order-cancel-agree': 'circle-check', // 同意取消
  'order-cancel-refuse': 'circle-x', // 拒绝取消
  'order-delivery-track': 'route', // 配送跟踪
  'order-print-ticket': 'printer', // 打印小票
  'order-dining': 'soup', // 已出餐
  'order-print-card': 'mail-heart', // 打印贺卡
  'order-edit': 'edit', // 修改订单
  'order-rollback': 'arrow-back-up', // 撤回订单
  'insure-o': 'shield-yuan', // 售后理赔
  'order-delete': 'trash', // 删除订单
  'order-operation-log': 'file-time', // 操作记录
  return: 'truck-return', // 物品送回
  'goods-take': 'package-import', // 帮我取货
  'shortcut-order-edit': 'edit', // 修改订单
  'shortcut-order-print': 'printer', // 打印小票
  'shortcut-order-ignore': 'player-skip-forward', // 忽略配送
  'shortcut-order-delivery-oneself': 'walk', // 自配送
  none: 'ban', // 无
  crown: 'crown', // 延误权益
  'order-overtime': 'clock-exclamation', // 超时
  dispatch: 'hourglass-high', // 配送延误
  'category-juhe': 'affiliate', // 聚合送

  // Chat
  'record-o': 'microphone', // 语音
  'emoji-o': 'mood-smile', // 表情
  'custom-reply-o': 'message-bolt', // 快捷回复
  'add-o': 'circle-plus', // 更多工具
  'keyboard-o': 'keyboard', // 键盘
  'upload-image': 'photo', // 照片
  'capture-image': 'camera', // 拍摄

  // Single controls
  add: 'plus', // 创建订单
  map: 'map-2', // 地图拼单
  scan: 'scan', // 扫码发单
  filter: 'filter', // 筛选订单
  shanchu: 'x', // 清空输入
  'menu-sort': 'menu-2', // 拖动排序
  home1: 'home', // 返回首页
  more: 'dots', // 更多
  shuju: 'bars', // 数据分析
  cailan: 'basket', // 拣货篮
  phone: 'phone', // 电话
  location: 'map-pin', // 位置

  // Tab bars: first the icon of the current tab, then the same tab's icon otherwise
  order: 'list strong', // 订单
  'order-o': 'list',
  pick: 'box strong', // 拣货
  'pick-o': 'box',
  message: 'speech strong', // 消息
  'message-o': 'speech',
  report: 'bars strong', // 数据
  'report-o': 'bars',
  my: 'user strong', // 我的
  'my-o': 'user',
  'kucun-lan': 'packages strong', // 库存
  'kucun-hui': 'packages',
  'danju-lan': 'file-text strong', // 单据
  'receipt-grey': 'file-text',
  'baobiao-lan': 'bars strong', // 报表
  'report-grey': 'bars',
  'shezhi-lan': 'settings strong', // 设置
  'shezhi-hui': 'settings',

  // The page 我的 ("my")
  'order-history': 'history', // 订单查询
  'warning-meal': 'alert-triangle', // 订单预警
  dianzan: 'thumb-up', // 顾客评价
  'wallet-o': 'wallet', // 沃岚钱包
  product: 'shopping-bag', // 商品管理
  zhuyekucun: 'packages', // 库存管理
  make: 'chef-hat', // 制作助手
  'channel-o': 'building-store', // 外卖店铺
  'shop-o': 'home-share', // 发货门店
  'logistic-o': 'truck-delivery', // 绑定配送
  'printer-o': 'printer', // 打印设置
  'setting-o': 'settings', // 基本设置
  'set-o': 'settings', // 系统设置
  'notify-o': 'bell', // 通知设置
  'delivery-o': 'moped', // 配送设置
  rider: 'bike', // 骑手管理
  'invite-active-o': 'user-plus', // 邀请激活
  dianpuzhuangxiu: 'brush', // 门店装修
  'device-o': 'device-mobile', // 登录设备
  'pc-o': 'device-desktop', // 电脑端
  'about-o': 'info-circle', // 关于沃岚
  shield: 'shield-lock', // 隐私号认证
  'logout-o': 'logout', // 退出登录

  // Own riders, reviews, printers
  'account-o': 'user-pin', // 骑手监控
  'settle-o': 'coin-yuan', // 骑手结算
  'report-o-1': 'bars', // 配送统计
  logo: 'quelvor',
  tag: 'tag', // 标签管理
  'print-label-o': 'tags', // 标签打印

  // Goods
  'pc-computer': 'device-desktop', // 线上商品
  batch: 'copy-check', // 批量操作
  mendian: 'building-store', // 门店管理
  'goods-kinds': 'category', // 管理分类
  tijia: 'tag-up', // 提价策略
  shenhe: 'rubber-stamp', // 审核设置
  duizhang: 'calculator', // 商户对账
  suoding: 'lock', // 商品锁定
  'test-center': 'list-check', // 任务中心
  fenzu: 'sitemap', // 门店分组

  // Stock
  buzukucun1: 'cube-plus', // 补足库存
  zhinengyuce: 'bulb', // 智能预测
  fuzhidingdan1: 'copy', // 复制订单
  zhidinggongyingshang1: 'user-check', // 指定供应商
  shoudongtianjia1: 'pencil-plus', // 手动添加
  wupinchurukuhuizong1: 'switch-vertical', // 物品出入库汇总
  wupincaigoufenxi1: 'shopping-cart', // 物品采购分析
  shangpinmaolifenxi1: 'chart-pie', // 商品毛利分析
  gongyingshangduizhang1: 'receipt-yuan', // 供应商对帐
  pandianyingkui1: 'scale', // 盘点盈亏分析
  cangkuguanli1: 'building-warehouse', // 仓库管理
  huojiaguanli1: 'shelf', // 货架管理
  wupinguanli1: 'package', // 物品管理
  wupinleibie1: 'category-2', // 物品类别
  shangpinguanlian1: 'link', // 商品关联
  gongyingshangguanli1: 'building-factory-2', // 供应商管理

  // Parts of a printed ticket
  tiaoxingma: 'barcode', // 条形码
  qudaoming: 'building-store', // 渠道名
  yuanjia: 'coin-yuan', // 原价
  dingdanxinxi: 'ticket', // 优惠
  zidingyi: 'text-plus', // 自定义
  songdashijian: 'clock-check', // 送达时间
  jieweifu: 'flag', // 结尾符
  shangpin: 'shopping-bag', // 商品
  huanyingye: 'mood-heart', // 欢迎语
  gukedianhua: 'phone-call', // 顾客电话
  liushuihao: 'hash', // 流水号
  shifujia: 'cash', // 实付价
  erweima: 'qrcode', // 二维码
  beizhu: 'note', // 备注
  bianhaoshijian: 'calendar-time', // 编号时间
  gukexinxi: 'user', // 顾客信息
  menu: 'corner-down-left', // 换行
  picture: 'photo', // 图片
  invoice: 'file-invoice', // 发票

  // Parts of the user interface
  'ui-back': 'chevron-left',
  'ui-close': 'x',
  'ui-search': 'search',
  'ui-tick': 'check',
  'ui-arrow-right': 'chevron-right',
  'ui-caret-down': 'caret-down-filled',
  'ui-chevron-down': 'chevron-down',
  'ui-arrow-up': 'arrow-up',
  'ui-arrow-down': 'arrow-down',
  'ui-corner-tick': 'corner-tick',
  'ui-radio-on': 'circle-check-filled',
  'ui-radio-off': 'circle',
  'ui-minus': 'minus',
  'ui-copy': 'copy',
  'ui-text-larger': 'text-increase',
  'ui-text-smaller': 'text-decrease',
  'ui-align-left': 'align-left',
  'ui-align-center': 'align-center',
  'ui-align-right': 'align-right',
  'ui-eye': 'eye',
  'ui-eye-off': 'eye-off',
  'ui-question': 'help-circle',
  'ui-info': 'info-circle',
  'ui-ok': 'circle-check-filled',
  'ui-refresh': 'refresh',
  'ui-service': 'headset',
  'ui-share': 'share',
  'ui-read-all': 'checks',
  'ui-pin': 'pinned',
  'ui-unpin': 'pinned-off',
  'ui-star': 'star-filled',
  'ui-ai': 'sparkles',
  'ui-appeal': 'gavel',
  'ui-trend': 'trending-up',
  'ui-wifi': 'wifi',
  'ui-box-on': 'router',
  'ui-box-off': 'router-off',
  'ui-wheel': 'loader',
  'ui-picked': 'picked',
  'ui-settled': 'circle-check',
  'ui-unsettled': 'clock',
  'ui-shelf-on': 'arrow-bar-to-up',
  'ui-shelf-off': 'arrow-bar-to-down',
  'ui-sync': 'cloud-up',
  'ui-restore': 'restore',
  'ui-ignore': 'player-skip-forward',
  'ui-approve': 'circle-check',
  'ui-reject': 'circle-x',

  // Buttons of the text editor
  'text-picture': 'photo',
  'text-bold': 'bold',
  'text-italic': 'italic',
  'text-underline': 'underline',
  'text-strike': 'strikethrough',
  'text-quote': 'blockquote',
  'text-code': 'code',
  'text-h1': 'h-1',
  'text-h2': 'h-2',
  'text-numbers': 'list-numbers',
  'text-bullets': 'list',
  'text-outdent': 'indent-decrease',
  'text-indent': 'indent-increase',
  'text-rtl': 'text-direction-rtl',
  'text-align': 'align-left',
  'text-colour': 'text-color',
  'text-background': 'highlight',
  'text-size': 'text-size',
}
