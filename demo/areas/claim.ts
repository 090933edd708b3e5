/*
 * Lets staff claim compensation for deliveries: it lists the deliveries of an order that are open
 * for claims, drafts, files, shows and withdraws a claim, and lists or searches those filed. The
 * rules are in `claims`; the code here picks the input, filters and cuts the results into pages.
 */
import type { ClaimableDelivery } from '@/types/claim'
import * as rules from '../claims'
import { needStored, withOrigin } from '../files'
import { orderOf } from '../orderList'
import { found, pageOf } from '../reply'
import { claimableDeliveries } from '../seed/claims'
import { area } from '../service'
import { stamp } from '../time'

/** Compensation for deliveries that went wrong. */
export default area(({ main, orders }, world) => {
  orders.post('/claim/deliverys/', (call): ClaimableDelivery[] => {
    const order = orderOf(call, call.fields.order_id)
    // Deliveries with `isForm` are claimed through the form here and have an empty `link`; for the
    // others the client gets the address of a page instead.
    return claimableDeliveries(order)
      .filter(({ delivery }) => rules.isOpenForClaims(call.merchant, delivery))
      .map(({ delivery, isForm }) => ({
        delivery_id: delivery.id,
        order_id: order.id,
        claim_type: isForm ? 'form' : 'url',
        link: isForm ? '' : `${call.origin}/demo/site/help/page/?id=company`,
        logistic_name: delivery.logistic_name,
        ctime_fmt: stamp(delivery.ctime).slice(5, 16),
        source_no: rules.deliveryNo(delivery),
      }))
  })

  orders.post('/claim/apply/', (call) => withOrigin(rules.draftClaim(call), call.origin))
  // The callback lends `fileClaim` a check of the uploaded files, which needs `world`.
  orders.post('/claim/submit/', (call) =>
    rules.fileClaim(call, (addresses) => needStored(world, call.origin, addresses)),
  )
  orders.post('/claim/detail/', rules.claimDetail)
  orders.post('/claim/rollback/', rules.withdrawClaim)

  main.post('/claim/list/', (call) => {
    // A tab can stand for several statuses, so its name is looked up to get the list; an unknown
    // tab is refused.
    const statuses = found(rules.claimTabs[call.fields.status ?? ''], '状态不存在')
    return pageOf(
      rules.listClaims(call).filter(({ status }) => statuses.includes(Number(status))),
      call.fields,
    )
  })
  /** Staff type a number, name or phone that they read on an order or a claim. */
  main.post('/claim/search/', (call) => {
    const keyword = call.fields.keyword?.trim() ?? ''
    // The order's id must match in full, while the other texts need only contain the keyword:
    // "123" finds a phone with these digits, but not order 1234.
    const isFound = ({ order_id, ...claim }: ReturnType<typeof rules.claimDetail>) =>
      order_id === keyword ||
      [
        claim.apply_no,
        claim.source_id,
        claim.source_no,
        claim.shop_name,
        claim.linkman,
        claim.contact_phone,
      ].some((text) => text?.includes(keyword))
    // An empty keyword would be contained in every text and find all claims, so it gives an empty
    // list. The reply is the bare rows, without the page's other fields.
    return keyword ? pageOf(rules.listClaims(call).filter(isFound), call.fields).data : []
  })
})
