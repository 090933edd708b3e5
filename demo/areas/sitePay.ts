import { html } from 'hono/html'
import { yuan } from '../deliveryRecords'
import { page } from '../page'
import { answerPayPage } from '../payment'
import { area, type OpenCall } from '../service'
import { fenOf } from '../wallets'

/** Yuan that a page offers when the phone has not named an amount. */
const offers = ['100', '200', '500', '1000', '2000', '5000']

const gone = () => page('页面已失效', '<p>请回到沃岚，重新开始充值。</p>')

/** The pages on which a merchant pays, or doesn't. */
export default area(({ site }, { payPages }) => {
  const opened = ({ fields }: OpenCall) => payPages.get(fields.ticket ?? '')
  const back = ({ context, fields }: OpenCall) =>
    context.redirect(`/demo/site/pay/?${new URLSearchParams({ ticket: fields.ticket ?? '' }).toString()}`)

  site.file('/pay/', (call) => {
    const asked = opened(call)
    if (!asked) return gone()
    const { payee, amount, platform, paid } = asked
    if (paid !== undefined) {
      const end = paid
        ? html`<p>已向“${payee}”充值 <b>${yuan(paid)}</b> 元。</p>`
        : html`<p>没有扣款。如需充值，请回到沃岚重新开始。</p>`
      return page(paid ? '支付成功' : '已取消支付', `${end}<p>您可以关闭此页面。</p>`)
    }
    const { ticket } = call.fields
    const choices = offers.map(
      (offer, index) =>
        html`<label>
          <input type="radio" name="amount" value="${offer}" ${index ? '' : 'checked'} /> ${offer} 元
        </label>`,
    )
    const body = html`<form action="/demo/site/pay/confirm/">
      <input type="hidden" name="ticket" value="${ticket}" />
      <p>收款方：${payee}<br />支付方式：${platform}</p>
      ${amount ? html`<h2>¥${yuan(amount)}</h2>` : choices}
      <button>确认支付</button>
      <a class="plain" href="/demo/site/pay/cancel/?ticket=${ticket}">取消支付</a>
    </form>`
    return page('收银台', String(body))
  })

  site.file('/pay/confirm/', (call) => {
    const asked = opened(call)
    const chosen = offers.includes(call.fields.amount ?? '') ? fenOf(call.fields.amount) : 0
    const amount = asked?.amount ?? chosen
    if (asked && amount) answerPayPage(asked, amount)
    return back(call)
  })

  site.file('/pay/cancel/', (call) => {
    const asked = opened(call)
    if (asked) answerPayPage(asked, 0)
    return back(call)
  })
})
