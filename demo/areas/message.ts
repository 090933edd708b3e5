import { callProvider } from '../deliveryPrices'
import { orderOf } from '../orderList'
import { found, refuse } from '../reply'
import { isFor, pendingMessages, type PendingMessage } from '../seed/messages'
import { area, type Call } from '../service'

/** The id under which a message is stored: with the "e" that calls to the second back end leave out. */
const fullId = ({ root }: Call, id = '') => (root === 'eleme' ? `e${id}` : id)

function remove(call: Call, isMeant: (message: PendingMessage) => boolean) {
  const messages = pendingMessages(call.merchant)
  const isOwn = isFor(call)
  const left = messages.filter((message) => !isOwn(message) || !isMeant(message))
  const isAny = left.length < messages.length
  messages.splice(0, messages.length, ...left)
  // The other phones load the messages again.
  if (isAny) call.merchant.push({ type: 'message' }, (session) => session !== call.session)
  return isAny
}

export default area(({ main, orders }) => {
  main.post('/message/index/', (call) => pendingMessages(call.merchant).filter(isFor(call)))

  orders.post('/message/ignore/', (call) => {
    const id = fullId(call, call.fields.id)
    if (!remove(call, (message) => message.id === id)) throw refuse('消息不存在')
    return {}
  })

  orders.get('/message/clear/', (call) => {
    remove(call, ({ id }) => id.startsWith('e') === (call.root === 'eleme'))
    return {}
  })

  /** Staff answer a message that asks whether to call a courier. */
  orders.post('/delivery/confirm/', (call) => {
    const id = fullId(call, call.fields.id)
    const message = found(
      pendingMessages(call.merchant)
        .filter(isFor(call))
        .find(({ object_id }) => object_id === id),
      '该发单已处理',
    )
    if (Number(call.fields.confirm) > 0) {
      const failure = callProvider(call.merchant, orderOf(call, id), { logisticTag: message.logistic_tag! })
      if (failure) throw refuse(failure.error_tips || failure.message)
    }
    remove(call, (each) => each === message)
    return 1
  })
})
