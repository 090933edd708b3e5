/*
 * Describes a goods lock to useControlForm, which gets its paths, an empty record, the steps for
 * its scope and a way to read a loaded record. The dates are chosen apart from the steps:
 * onSelectSaleTime writes both into form.record.data, and `days` makes its text from there.
 */
import { computed } from 'vue'
import { goodsSteps, type ScopeStep } from '@/components/goods/control/scope'
import { pickListed } from '@/components/goods/control/pickListed'
import { useControlForm } from '@/components/goods/control/useControlForm'
import { today } from '@/components/kit/calendar'
import { pickDateRange } from '@/composables/pickers'
import type { GoodsLock } from '@/types/goods'

/**
 * The stores come first because the goods steps depend on them: they pass the chosen account_ids
 * on as account_id, and have a message for when none is chosen.
 */
const steps: ScopeStep<GoodsLock>[] = [
  {
    field: 'account_ids',
    name: '商户',
    counter: '家',
    choose: (question) =>
      pickListed({
        ...question,
        titleKey: 'account_name',
        path: '/set/userlist/',
        // No search field: chains have few stores, and their names are short.
        searchFrom: Infinity,
      }),
  },
  ...goodsSteps<GoodsLock>(
    'mer',
    ({ account_ids }) => ({ account_id: account_ids }),
    ({ account_ids }) => (account_ids.length ? undefined : '请先选择商户'),
  ),
]

/** The service adds a time after the day, and may send 0 for no day. */
const dayIn = (time: string | number) => String(time || '').split(' ')[0]!

/** Form for a lock: which goods some stores can't change, and for how long. */
export function useLockForm() {
  const form = useControlForm<GoodsLock>({
    info: '/set/lockInfo/',
    save: '/set/lockSave/',
    list: 'goodsFixed',
    title: '商品锁定',
    made: {
      account_ids: [],
      category_ids: [],
      goods_ids: [],
      channel_ids: [],
      start_time: '',
      end_time: '',
    },
    steps,
    together: ['start_time', 'end_time'],
    // Cuts both times down to the day, which is what `days` shows. A 0 becomes '', so `days`
    // treats it as not set.
    read: (lock) => ({
      ...lock,
      start_time: dayIn(lock.start_time),
      end_time: dayIn(lock.end_time),
    }),
  })

  const days = computed(() => {
    // There may be no record yet; the empty object then leads to ''. One day without the other
    // gives '' as well.
    const { start_time, end_time } = form.record.data ?? {}
    return start_time && end_time ? `${start_time}至${end_time}` : ''
  })

  async function onSelectSaleTime() {
    // Call this only once the record is there, since the next lines read and write it.
    const lock = form.record.data!
    // The answers come in the order of the steps. If the picker rejects, neither day has been
    // touched.
    const [start, end] = await pickDateRange({
      steps: [
        { title: '开始时间', value: lock.start_time },
        { title: '结束时间', value: lock.end_time },
      ],
      min: today(),
    })
    lock.start_time = start!.text
    lock.end_time = end!.text
  }

  return { form, days, onSelectSaleTime }
}
