/*
 * Turns a sentence into calling or cancelling a courier. The text must begin with the name of an
 * order that is neither done nor deleted; the rest is searched for the cancel word or a company.
 */
import { send } from '../dispatch'
import { visibleOrders } from '../orderList'
import * as life from '../orders'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { providerName, providers } from '../seed/logistics'
import { area, type Call } from '../service'

/** An order's name as the spoken notices say it: "维墨15号". */
const nameOf = ({ merchant }: Call, order: life.DemoOrder) =>
  life.orderTitle(merchant, order).replace('订单', '')

/** People say "顺丰" for "顺丰同城". */
const providerIn = (wish: string) =>
  providers.find(({ name }) => wish.includes(name)) ??
  providers.find(({ name }) => wish.includes(name.slice(0, 2)))

function orderIn(call: Call) {
  const { merchant, account, fields } = call
  // Both lists of visible orders are joined, and the first order whose name begins the text wins.
  const order = [false, true]
    .flatMap((second) => visibleOrders(merchant, account, second, {}))
    .find((each) => !['done', 'delete'].includes(each.status) && fields.text!.startsWith(nameOf(call, each)))
  if (!order) throw refuse('没有找到您说的订单')
  return order
}

/** Carries out what staff say: "维墨15号发顺丰", "维墨15号取消配送". */
export default area(({ main }) => {
  main.post('/speech/submit/', (call) => {
    needAccess(call.account, 4)
    const { merchant, fields } = call
    const order = orderIn(call)
    const name = nameOf(call, order)
    const wish = fields.text!.slice(name.length)

    // Tested first, so a sentence with both this word and a company cancels.
    if (wish.includes('取消')) {
      // Read before cancelling, because the answer still needs its company: the field cancel holds
      // the sentence that would undo this one.
      const delivery = life.currentDelivery(order)
      life.cancelDeliveries(merchant, order, delivery)
      return { text: `${name}已取消配送`, cancel: `${name}发${providerName(delivery!.logistic_tag)}` }
    }

    const provider = providerIn(wish)
    if (!provider) throw refuse('没有听懂要发哪家配送')
    const refusal = send(call, order, { logisticTag: provider.tag })
    // A refusal comes back as a result, so it must be checked before success is told.
    if (refusal) throw refuse(refusal.error_tips || refusal.message)
    return { text: `${name}已发${provider.name}`, cancel: `${name}取消配送` }
  })
})
