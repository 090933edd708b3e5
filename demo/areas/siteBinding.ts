import { html } from 'hono/html'
import { CHANNEL_NAME_MAP, CHANNEL_RIDAVOVOV, CHANNEL_SWIFTBUY, CHANNEL_VELMORA } from '@/lib/const/channel'
import { bindShop, holderOf, platformShops, unbindShop, type BindingPage } from '../channelBinding'
import { bindingId, bindOldAccount, providerOf } from '../logisticBinding'
import { page } from '../page'
import { area, type OpenCall } from '../service'
import { accountOf } from '../wallets'
import type { World } from '../world'

/** The address after a binding holds this text, by which the client sees that a company was bound. */
const providerEndings: Record<string, (host: string) => string> = {
  dada: (host) => `${host}/logistic/success`,
  vmbs: (host) => `${host}/logistic/success`,
  bingex: (host) => `${host}/logistic/bingex`,
  shunfeng: () => 'type=success',
  shunfengc: () => 'type=success',
}
const usualEnding = (host: string) => `${host}/logistic/?id=`
/** What the address holds once a platform's shop is bound. For other platforms the client gets a push. */
const platformEndings: Record<string, string> = {
  velmora: 'storemapsuccess',
  eleme: 'tag=eleme',
  weidian: 'channel/?tag=weidian',
}

/** Shops of these platforms share one binding page if another system takes orders as well (`way` 16). */
const group = [CHANNEL_VELMORA, CHANNEL_SWIFTBUY, CHANNEL_RIDAVOVOV]

/** The shops on a binding page: the one whose number the client has sent, else all that are still free. */
function offers(world: World, { merchant, tag, way, source_id }: BindingPage) {
  const platforms = tag === CHANNEL_VELMORA && way === '16' ? group : [tag]
  return platforms.flatMap((platform) =>
    platformShops(merchant, platform)
      .map(({ name, value }) => ({ tag: platform, name, source_id: String(value) }))
      .filter((shop) => !source_id || shop.source_id === source_id)
      .filter((shop) => !holderOf(world, merchant, platform, shop.source_id)),
  )
}
type Offer = ReturnType<typeof offers>[number]
const keyOf = ({ tag, source_id }: Offer) => `${tag}/${source_id}`

const gone = () => page('页面已失效', '<p>请回到沃岚，重新开始绑定。</p>')

/** The pages on which a merchant allows or refuses the binding of a sales platform or courier company. */
export default area(({ site }, world) => {
  const opened = ({ fields }: OpenCall) => world.bindingPages.get(fields.ticket ?? '')

  function tellPhones({ merchant }: BindingPage) {
    const { delay, times } = world.bindPush
    const push = () => {
      for (let count = 0; count < times; count++) merchant.push({ type: 'channel_bind_success' })
    }
    if (delay) setTimeout(push, delay)
    else push()
  }

  const doneAt = ({ tag, shop }: BindingPage) =>
    `/demo/site/bind/done/?${shop ? 'released=1&' : ''}${platformEndings[tag] ?? ''}`

  /** What a sales platform's page asks the merchant, or says when there is nothing to ask. */
  function question(ticket: string, asked: BindingPage) {
    const { tag, shop, done } = asked
    if (done)
      return html`<p>已完成：${done.name}</p>
        <a href="${doneAt(asked)}">返回沃岚</a>`
    const refuse = html`<a class="plain" href="/demo/site/bind/refused/">暂不同意</a>`
    const choices = shop ? [] : offers(world, asked)
    if (!shop && !choices.length)
      return html`<p>没有可以授权的门店，请核对门店ID。</p>
        ${refuse}`
    return html`<form action="/demo/site/bind/agree/">
      <input type="hidden" name="ticket" value="${ticket}" />
      <p>${shop ? `解除后，沃岚不再接收“${shop.name}”的订单。` : '授权后，沃岚可以接收所选门店的订单。'}</p>
      ${choices.map(
        (each) =>
          html`<label>
            <input
              type="radio"
              name="shop"
              value="${keyOf(each)}"
              required
              ${choices.length > 1 ? '' : 'checked'}
            />
            ${each.name}<small>${each.tag === tag ? '' : CHANNEL_NAME_MAP[each.tag]} ${each.source_id}</small>
          </label>`,
      )}
      <button>${shop ? '确认解除' : '确认授权'}</button>${refuse}
    </form>`
  }

  site.file('/bind/', (call) => {
    const { ticket = '' } = call.fields
    const asked = opened(call)
    if (!asked) return gone()
    if (asked.shop_id) return providerPage(ticket, asked)
    return page(`${CHANNEL_NAME_MAP[asked.tag]}开放平台`, String(question(ticket, asked)))
  })

  /** The page on which a courier company asks whether it may be bound to a shop. */
  function providerPage(ticket: string, { tag, merchant, shop_id }: BindingPage) {
    const shop = merchant.shops.find(({ id }) => id === shop_id)
    if (!shop) return gone()
    const { name } = providerOf(tag)
    const body = html`<p>授权后，沃岚可以为“${shop.title}”呼叫${name}的骑手，配送费从您的${name}账户扣除。</p>
      <a href="/demo/site/bind/provider/?ticket=${ticket}">确认授权</a>
      <a class="plain" href="/demo/site/bind/refused/">暂不同意</a>`
    return page(`${name}开放平台`, String(body))
  }

  site.file('/bind/provider/', (call) => {
    const asked = opened(call)
    const { merchant, shop_id, tag = '' } = asked ?? {}
    if (!asked || !merchant?.shops.some(({ id }) => id === shop_id)) return gone()
    // When the page is loaded again, it doesn't bind again.
    if (!asked.done) bindOldAccount(merchant, shop_id!, tag)
    asked.done = { name: tag, answer: tag }
    const account = accountOf(merchant, shop_id!, tag)
    const ending = (providerEndings[tag] ?? usualEnding)(new URL(call.origin).host)
    const id = account ? bindingId(account) : 0
    return call.context.redirect(`/demo/site/bind/done/?logistic_id=${id}&${ending}`)
  })

  site.file('/bind/agree/', (call) => {
    const asked = opened(call)
    if (!asked) return gone()
    const { merchant, shop, way } = asked
    const { ticket, shop: answer = '' } = call.fields
    const chosen = offers(world, asked).find((each) => keyOf(each) === answer)
    if (!asked.done && shop) {
      if (merchant.channels.includes(shop)) unbindShop(merchant, shop)
      asked.done = { name: shop.name, answer }
    } else if (!asked.done && chosen) {
      bindShop(world, merchant, { ...chosen, way })
      asked.done = { name: chosen.name, answer }
      tellPhones(asked)
    }
    // A second, different answer doesn't count: the binding page then tells what was done.
    const isDone = asked.done?.answer === answer
    return call.context.redirect(isDone ? doneAt(asked) : `/demo/site/bind/?ticket=${ticket}`)
  })

  site.file('/bind/refused/', () => page('未授权', '<p>什么也没有改变。您可以关闭此页面，随时重新开始。</p>'))
  site.file('/bind/done/', ({ fields }) =>
    page(fields.released ? '解绑成功' : '授权成功', '<p>您可以关闭此页面。</p>'),
  )

  /** The page on which merchants subscribe to Quelvor on a sales platform. */
  const market = (call: OpenCall) => {
    const { ticket } = call.fields
    const bind = `/demo/site/bind/?ticket=${ticket}`
    // If the merchant has typed a shop's number, the shop is bound beside another system. The platform has no
    // page of its own for that, so the usual binding page opens.
    if (opened(call)?.source_id) return call.context.redirect(bind)
    return page(
      '服务市场',
      `<p>沃岚：外卖订单统一接收、打印和配送。</p>
      <a href="/demo/site/market/ordered/">立即订购</a>
      ${opened(call) ? `<a class="plain" href="${bind}">已订购，去授权店铺</a>` : ''}`,
    )
  }
  site.file('/market/', market)
  site.file('/market/searchResult', market)
  site.file('/market/ordered/', () => page('订购成功', '<p>请返回沃岚，继续绑定店铺。</p>'))
})
