/*
 * Derives a head office's starting controls from the first of the goods passed in: its category
 * limits one rule and both locks, and its id narrows the second lock. Ids run from 1 to 5 across
 * the three lists, so no two records share one.
 */
import type { DemoExemption, DemoLock, DemoRule } from '../goods'
import { dayFromNow } from '../time'
import type { DemoGoods } from './goodsCatalogue'

/** A head office's price rules, locks and exemptions, for its festive and its expensive goods only. */
export function seedSetUp(festive: DemoGoods[]) {
  const [first] = festive
  if (!first) return { rules: [], locks: [], exempt: [] }
  const category_ids = [String(first.category_id)]
  const open = { channel_ids: [], category_ids: [], goods_ids: [] }
  // `open` is spread first so that the lists named after it replace its empty ones.
  const rules: DemoRule[] = [
    { ...open, id: 1, tags: ['eleme'], from_price: '400', to_price: '2000', rate: '5', price: '0' },
    { ...open, id: 2, tags: ['velmora'], channel_ids: ['30300'], category_ids, rate: '8', price: '1.5' },
  ]
  // Counted from today: the first has run for 20 days, the second starts in 60.
  const locks: DemoLock[] = [
    {
      ...open,
      id: 3,
      account_ids: ['2003'],
      category_ids,
      start_time: dayFromNow(-20),
      end_time: dayFromNow(40),
    },
    {
      ...open,
      id: 4,
      account_ids: ['2002', '2003'],
      category_ids,
      goods_ids: [String(first.id)],
      start_time: dayFromNow(60),
      end_time: dayFromNow(75),
    },
  ]
  const exempt: DemoExemption[] = [
    { id: 5, account_id: '2003', oper_account_name: 'demo1', update_date: `${dayFromNow(-26)} 09:30:00` },
  ]
  return { rules, locks, exempt }
}
