import { agreements, policy } from '../agreements'
import { page } from '../page'
import { area } from '../service'

const helpTitles: Record<string, string> = {
  '35': '特色功能',
  '56': '联系客服',
  '57': '授权协议',
  '58': '用户协议',
  '64': '沃岚隐私政策',
  '68': '催单功能介绍',
  '81': '云打印机添加教程',
  '82': '云盒打印机',
  '238': '资质公示',
}

/** How the pages on which a platform or provider is bound end: the client looks for these texts in the address. */
const endings: Record<string, (host: string) => string> = {
  velmora: () => 'storemapsuccess',
  eleme: () => 'tag=eleme',
  weidian: () => 'channel/?tag=weidian',
  dada: (host) => `${host}/logistic/success`,
  vmbs: (host) => `${host}/logistic/success`,
  bingex: (host) => `${host}/logistic/bingex`,
  shunfeng: () => 'type=success',
  shunfengc: () => 'type=success',
  logistic: (host) => `${host}/logistic/?id=`,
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

  site.file('/help/topic/', () => page('最佳实践', '<p>高峰前开启自动呼叫配送，订单不会积压。</p>'))

  site.file('/help/question/', () => page('常见问题', '<p>如需帮助，请致电客服热线。</p>'))

  // "/bind/?flow=eleme" for a sales platform, "/bind/?flow=dada" for a provider.
  site.file('/bind/', ({ fields, origin }) => {
    const ending = (endings[fields.flow ?? ''] ?? endings.logistic!)(new URL(origin).host)
    const done = `/demo/site/bind/done/?logistic_id=${fields.logistic_id ?? '1'}&amp;${ending}`
    return page('授权沃岚', `<p>授权后，沃岚可以为您接收订单、呼叫配送。</p><a href="${done}">确认授权</a>`)
  })

  site.file('/bind/done/', () => page('授权成功', '<p>您可以关闭此页面。</p>'))

  site.file('/login', () => page('登录', '<p>注册成功，请在 APP 中登录。</p>'))
})
