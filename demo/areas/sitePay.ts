/*
 * Shows the pay page of a ticket and takes the answer at the same address. The form sends the
 * ticket and the pressed button back here, the answer is recorded, and the same request then shows
 * the result.
 */
import { html } from 'hono/html'
import { page } from '../page'
import { answerPayPage } from '../payment'
import { area } from '../service'
import { fenOf, yuan } from '../wallets'

/** Amounts in yuan that the pay page offers if the client hasn't sent one. */
const offers = ['100', '200', '500', '1000', '2000', '5000']

/** The page on which a merchant pays for a recharge, or cancels it. */
export default area(({ site }, { payPages }) => {
  site.file('/pay/', ({ fields }) => {
    const { ticket = '', answer, chosen = '' } = fields
    const asked = payPages.get(ticket)
    if (!asked) return page('页面已失效', '<p>请回到沃岚，重新开始充值。</p>')
    const { wallet, platform, amount } = asked
    // An amount set by the client wins; a chosen one counts only if it is on offer. So 300 gives
    // 0, and paying then just shows the form again.
    const price = amount ?? (offers.includes(chosen) ? fenOf(chosen) : 0)
    if (answer === 'cancel') answerPayPage(asked, 0)
    if (answer === 'pay' && price) answerPayPage(asked, price)

    const end = '<p>您可以关闭此页面。</p>'
    // Zero means cancelled and undefined not yet answered, so this needs the strict comparison.
    if (asked.paid === 0) return page('已取消支付', `<p>没有扣款。如需充值，请回到沃岚重新开始。</p>${end}`)
    if (asked.paid) {
      return page(
        '支付成功',
        `${html`<p>已向“${wallet.name}”充值 <b>${yuan(asked.paid)}</b> 元。</p>`}${end}`,
      )
    }
    const choices = offers.map(
      (offer, index) =>
        html`<label>
          <input type="radio" name="chosen" value="${offer}" ${index ? '' : 'checked'} /> ${offer} 元
        </label>`,
    )
    // The hidden ticket is needed because submitting the form replaces the query in the address.
    const body = html`<form>
      <input type="hidden" name="ticket" value="${ticket}" />
      <p>收款方：${wallet.name}<br />支付方式：${platform}</p>
      ${amount ? html`<h2>¥${yuan(amount)}</h2>` : choices}
      <button name="answer" value="pay">确认支付</button>
      <button name="answer" value="cancel" class="plain">取消支付</button>
    </form>`
    return page('收银台', String(body))
  })
})
