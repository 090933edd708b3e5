/*
 * Serves the fixed pages that open from the client: agreements, help texts and a few notices. Help
 * texts are looked up in the tables by the id in the address, and page puts them under their
 * title. An unknown id or tag gets a general page instead of an error, and none of the handlers
 * changes anything.
 */
import { agreements, policy } from '../agreements'
import { page } from '../page'
import { daojiaMerchant } from '../seed/accountShops'
import { area } from '../service'

/**
 * Vite fills this in at build time, and the help table takes it over when the module loads.
 */
const phone = import.meta.env.VITE_SERVICE_PHONE
/**
 * Must stand above the tables, which use it while the module loads: a const can't be read before
 * its line has run.
 */
const binding = (numbers: string) =>
  `请用平台的商家账号订购并授权沃岚，再回到沃岚填写编号。编号可在平台商家后台的“门店信息”中查看，演示时可填写${numbers}。`
const byShop = binding('门店ID 9101、9102 或 9103')
const byAccount = binding('账户ID 70001 或 70002，再选择门店')

/** The help pages, by the `id` in their address. */
const helpPages: Record<string, [title: string, text: string]> = {
  '18': [
    '账号角色和管辖门店',
    '角色决定员工能做什么，管辖门店决定他能看到哪些订单。只有超级管理员可以添加和修改其他账号。',
  ],
  '35': ['特色功能', '多平台订单在一个列表中处理：统一接单、打印、呼叫配送，并回复顾客消息。'],
  '52': [
    '绑定多家配送',
    '绑定的配送越多，越快有骑手接单。没有账号的配送可以通过聚合送直接开通，充值一次即可呼叫。',
  ],
  '56': ['联系客服', `客服热线：<a href="tel:${phone}">${phone}</a>，每天 9:00-22:00。`],
  '57': ['授权协议', '授权后，沃岚代您接收平台订单、回传配送状态。您可以随时在“外卖店铺”中解除授权。'],
  '58': ['用户协议', '请妥善保管登录账号，员工离职后及时删除其账号。配送费和服务费以页面展示的价格为准。'],
  '59': [
    '自动呼叫配送',
    '先选择默认配送，再设置顾客下单后多久发单。到时间后，沃岚自动呼叫配送，无需逐单操作。',
  ],
  '60': ['智能调度', '长时间没有骑手接单时，沃岚会呼叫保底配送或自动加小费，直到有骑手接单。'],
  '64': ['沃岚隐私政策', ''],
  '66': ['多店铺自动分单', '线上店铺选择“自动分单”后，订单会分给离顾客最近的发货门店。'],
  '68': ['催单功能介绍', '顾客催单时，沃岚可以自动回复顾客、短信提醒骑手，并打印催单小票。'],
  '72': ['鲜花自提柜使用说明', '用取件码打开自提柜，把花放入对应的格口，关好柜门后顾客会收到通知。'],
  '81': ['云打印机添加教程', '打印机联网后，填写机身标签上的编号和密钥，再打印一张测试小票。'],
  '82': ['云盒打印机', '用数据线连接云盒和打印机，再扫描云盒上的二维码添加。'],
  '110': ['饿了么零售绑定说明', byShop],
  '124': ['微盟绑定说明', byShop],
  '125': ['维墨帮送授权说明', '使用开通帮送的商家账号登录并同意授权，完成后会自动回到沃岚。'],
  '131': ['维墨门店ID绑定说明', byShop],
  '137': ['抖音来客绑定说明', byAccount],
  '162': ['地址填写说明', '搜索小区或大厦名称，并在地图上确认位置。楼层和门牌号请填写在详细地址中。'],
  '200': ['沃岚钱包充值协议', '钱包余额用于支付短信、电话等服务费。未使用的余额可以申请退款，原路退回。'],
  '213': ['饿了么零售订阅说明', byShop],
  '238': ['资质公示', '演示服务没有可以公示的资质。'],
  invite: ['邀请商家使用沃岚', '请对方打开沃岚，在登录页点击“注册商家”，填写手机号即可开通。'],
  number: ['隐私号认证', '认证后，可以直接拨打平台订单中的隐私号。认证由平台审核，通常需要 1 个工作日。'],
  company: ['配送平台商家中心', '账单、退款和理赔请在该配送的商家端中办理。'],
}

/** Topics of the page "/help/", which shows all of them. The key is what stands behind "#" in the address. */
const helpTopics: Record<string, [title: string, text: string]> = {
  'id=144': ['抖店小时达绑定说明', byAccount],
  'id=145': ['京东秒送绑定说明', binding(`商家编号 ${daojiaMerchant}、门店编码 12852991`)],
  'id=209': ['抖店到家外卖绑定说明', byAccount],
}

export default area(({ site }) => {
  // An unknown tag shows the privacy agreement.
  site.file('/agreement/:tag', ({ context }) => {
    const { title, text } = agreements[context.req.param('tag')!] ?? agreements.privacy!
    return page(title, text)
  })

  site.file('/help/privacy/', () => page('沃岚隐私协议', policy))

  site.file('/help/page/', ({ fields: { id = '' } }) => {
    // The fallback also covers a call without an id.
    const [title, text] = helpPages[id] ?? ['帮助中心', `如需帮助，请致电客服热线 ${phone}。`]
    // Entry 64 has no text of its own because its page shows the whole policy, which goes in
    // without a paragraph around it.
    return page(title, id === '64' ? policy : `<p>${text}</p>`)
  })

  // Each key becomes the id of its section, so an address ending in #id=144 makes the browser
  // scroll to that topic. Browsers don't send that ending to the server, so the page has to hold
  // all topics.
  site.file('/help/', () =>
    page(
      '帮助中心',
      Object.entries(helpTopics)
        .map(([id, [title, text]]) => `<section id="${id}"><h2>${title}</h2><p>${text}</p></section>`)
        .join(''),
    ),
  )

  site.file('/help/topic/', () => page('最佳实践', '<p>高峰前开启自动呼叫配送，订单不会积压。</p>'))

  site.file('/decorate/', () =>
    page(
      '门店装修',
      '<p>在这里设置店铺招牌、海报和推荐商品。演示服务没有可以装修的店铺，请按手机的返回键离开。</p>',
    ),
  )

  site.file('/help/question/', () =>
    page(
      '常见问题',
      `<h2>收不到新订单？</h2><p>请在“外卖店铺”中查看授权是否到期。</p>
      <h2>没有骑手接单？</h2><p>可以加小费，或同时呼叫多家配送。</p>
      <h2>其他问题</h2><p>请致电客服热线 ${phone}。</p>`,
    ),
  )

  site.file('/login', () => page('登录', '<p>注册成功，请在 APP 中登录。</p>'))
})
