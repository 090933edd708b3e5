/*
 * Serves the order reports. Every route is registered through `report`, which checks the right of
 * the account and then hands the call to a function that computes the figures.
 */
import { pageOf } from '../reply'
import * as figures from '../report'
import { needAccess } from '../rights'
import { area, type Call } from '../service'

/** Reports on the merchant's orders, for staff with the right to see them. */
export default area(({ main }) => {
  const report = (path: string, answer: (call: Call) => unknown) =>
    main.get(path, (call) => {
      // Checked on each call, before any figure is computed. A route added with `main.get`
      // directly would skip this.
      needAccess(call.account, 11)
      return answer(call)
    })

  report('/analyze/summary/', figures.summary)
  // The client's chart takes JSON text here.
  report('/analyze/history/', (call) => JSON.stringify(figures.history(call)))
  report('/analyze/shop/', figures.shopStats)
  report('/analyze/deliveryAndTotal/', figures.deliveryStats)
  report('/analyze/channel/', figures.channelStats)
  report('/analyze/timerange/', figures.timeRanges)
  report('/analyze/distance/', figures.distances)
  report('/analyze/price/', figures.priceRanges)
  report('/report/goods/', figures.goodsCount)
  report('/report/goodsSummary/', figures.goodsSummary)
  // Pages the rows but sends just the array, without the other values of the page.
  report('/report/goodsList/', (call) => pageOf(figures.goodsSales(call), call.fields).data)
  report('/newspaper/weekly/', figures.weekly)
})
