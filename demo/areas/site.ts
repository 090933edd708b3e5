import { page } from '../page'
import { found } from '../reply'
import { area } from '../service'

const policy = `
<h2>一、我们收集的信息</h2><p>为处理订单和呼叫配送，我们会收集您的门店信息、员工账号和设备信息。</p>
<h2>二、信息的使用</h2><p>订单中的顾客信息仅用于配送和售后，不会提供给与订单无关的第三方。</p>
<h2>三、您的权利</h2><p>您可以随时在“关于沃岚”中申请注销账号，注销后我们将删除您的个人信息。</p>`

const agreements: Record<string, { title: string; text: string }> = {
  privacy: { title: '沃岚隐私协议', text: policy },
  juhe: {
    title: '聚合配送服务协议',
    text: `<h2>一、服务内容</h2><p>沃岚为商户聚合多家配送服务商，商户充值后可直接呼叫配送。</p>
<h2>二、费用</h2><p>配送费以下单时展示的价格为准，取消订单可能产生违约金。</p>`,
  },
}

const helpTitles: Record<string, string> = {
  '35': '特色功能',
  '56': '联系客服',
  '57': '授权协议',
  '58': '用户协议',
  '64': '沃岚隐私政策',
  '68': '催单功能介绍',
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

export default area(({ main, site }) => {
  main.open.post('/protocol/getByTag/', ({ fields, origin }) => {
    const { title } = found(agreements[fields.tag ?? ''], '协议不存在')
    return { title, link: `${origin}/demo/site/agreement/${fields.tag}` }
  })
  main.open.post('/help/privacy/', () => Buffer.from(policy).toString('base64'))
  main.post('/protocol/agree/', () => ({}))
  main.post('/protocol/reject/', () => ({}))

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
