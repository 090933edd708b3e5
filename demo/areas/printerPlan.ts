import { sortingOf } from '../channelGoods'
import { deviceOf, printingOf } from '../printers'
import { found, refuse } from '../reply'
import { area } from '../service'
import type { Merchant } from '../world'

const planOf = (merchant: Merchant, id = '') =>
  found(
    sortingOf(merchant).plans.find((plan) => String(plan.id) === id),
    '打印方案不存在',
  )

/** Print plans: each sends certain goods to a printer of its own. */
export default area(({ main }) => {
  main.post('/printer/plan/', ({ merchant }) => {
    const { plans, shops } = sortingOf(merchant)
    const goods = [...shops.values()].flat()
    return plans.map((plan) => {
      // Most goods are sold by several shops. They count once, as the client lists one shop at a time.
      const { size } = new Set(goods.filter((each) => each.plan === plan.id).map(({ name }) => name))
      return { ...plan, num: size, goods_num: size }
    })
  })
  main.post('/printer/planInfo/', ({ fields, merchant }) => planOf(merchant, fields.id))

  main.post('/printer/planSubmit/', ({ fields, merchant }) => {
    if (!fields.title) throw refuse('请输入方案名称')
    const sorting = sortingOf(merchant)
    const known = Number(fields.id) ? planOf(merchant, fields.id) : undefined
    const printer_id = Number(fields.printer_id)
    // A saved plan may keep a printer that has been deleted.
    if (printer_id !== known?.printer_id) deviceOf(printingOf(merchant).tickets, printer_id)
    const plan = {
      title: fields.title,
      type: Number(fields.type),
      sort: Number(fields.sort),
      printer_id,
      print_merge: Number(fields.print_merge),
    }
    if (known) Object.assign(known, plan)
    else sorting.plans.push({ ctime: '', ...plan, id: sorting.nextId++ })
    sorting.plans.sort((a, b) => a.sort - b.sort)
  })
  main.post('/printer/deletePlan/', ({ fields, merchant }) => {
    const { plans, shops } = sortingOf(merchant)
    const plan = planOf(merchant, fields.id)
    plans.splice(plans.indexOf(plan), 1)
    for (const goods of [...shops.values()].flat()) if (goods.plan === plan.id) goods.plan = 0
  })
})
