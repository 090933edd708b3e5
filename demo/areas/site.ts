import { agreements, policy } from '../agreements'
import { page } from '../page'
import { area } from '../service'

const helpTitles: Record<string, string> = {
  '35': '特色功能',
  '56': '联系客服',
  '57': '授权协议',
  '58': '用户协议',
  '64': '沃岚隐私政策',
  '66': '多店铺自动分单',
  '68': '催单功能介绍',
  '81': '云打印机添加教程',
  '82': '云盒打印机',
  '110': '饿了么零售绑定说明',
  '124': '微盟绑定说明',
  '131': '维墨门店ID绑定说明',
  '137': '抖音来客绑定说明',
  '200': '沃岚钱包充值协议',
  '213': '饿了么零售订阅说明',
  '238': '资质公示',
}

/** Topics of the page "/help/", which shows all of them. The key is what stands behind "#" in the address. */
const helpTopics: Record<string, string> = {
  'id=144': '抖店小时达绑定说明',
  'id=145': '京东秒送绑定说明',
  'id=209': '抖店到家外卖绑定说明',
}

export default area(({ site }) => {
  site.file('/agreement/:tag', ({ context }) => {
    const { title, text } = agreements[context.req.param('tag')!] ?? agreements.privacy!
    return page(title, text)
  })

  site.file('/help/privacy/', () => page('沃岚隐私协议', policy))

  site.file('/help/page/', ({ fields }) =>
    page(
      helpTitles[fields.id ?? ''] ?? '帮助中心',
      fields.id === '64' ? policy : '<p>如需帮助，请致电客服热线。</p>',
    ),
  )

  site.file('/help/', () =>
    page(
      '帮助中心',
      Object.entries(helpTopics)
        .map(
          ([id, title]) =>
            `<section id="${id}"><h2>${title}</h2><p>在平台的商家后台订购并授权沃岚，再回到沃岚填写账户和门店编号。</p></section>`,
        )
        .join(''),
    ),
  )

  site.file('/help/topic/', () => page('最佳实践', '<p>高峰前开启自动呼叫配送，订单不会积压。</p>'))

  site.file('/help/question/', () => page('常见问题', '<p>如需帮助，请致电客服热线。</p>'))

  site.file('/login', () => page('登录', '<p>注册成功，请在 APP 中登录。</p>'))
})
