/*
 * Collects a warehouse, a period to predict, an expected turnover and a past period for reference,
 * then asks the stock store which goods that calls for. The choosers fill `form`, and `next`
 * checks it and sends it. Goods that are found are put into the store before the order page opens;
 * if there are none, the user either stays to change the form or goes back.
 */
import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { askWarehouse } from '@/components/stock/askWarehouse'
import { forecastDay } from '@/components/stock/dates'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { pickDateRange } from '@/composables/pickers'
import { useBack } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import { askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'
import { validateForm } from '@/utils/validate'

interface Period {
  start: string
  end: string
  text: string
}

/** Has the service forecast which items a coming period will need. */
export function usePrediction() {
  const input = usePageInput<{ name: string; field: string }>().value
  const router = useRouter()
  const back = useBack()
  const store = useStockStore()
  const { submit } = useSubmit()

  const form = reactive({
    warehouse: { key: '' as string | number, label: '' },
    predict: undefined as Period | undefined,
    predict_amount: '',
    history: undefined as Period | undefined,
  })

  async function chooseWarehouse() {
    form.warehouse = await askWarehouse()
  }

  // Serves both periods, as `which` names the form field to fill. The field is set only after both
  // days are picked, so a period never has a start without an end.
  async function choosePeriod(which: 'predict' | 'history', title: string) {
    const steps = [{ title: `${title}-起始时间` }, { title: `${title}-结束时间` }]
    const days = await pickDateRange({ steps, min: '2000-01-01', max: '2030-12-31' })
    // `start` and `end` go into the request, while `text` is for display and for the check in
    // `next`.
    const [start, end] = days.map(forecastDay) as [string, string]
    form[which] = { start, end, text: days.map(({ text }) => text).join(' - ') }
  }

  const next = () =>
    submit(async () => {
      const { warehouse, predict, predict_amount, history } = form
      const fields = [
        { title: '选择仓库', value: warehouse.key },
        { title: '预估时间', value: predict?.text },
        { title: '预估营业额', value: predict_amount },
        { title: '参考周期', value: history?.text },
      ]
      // `some` stops at the first field that `validateForm` objects to. The `!` below rely on this
      // check: `text` is set together with `start` and `end`, so a period that has its text has
      // both days too.
      if (fields.some(validateForm)) return
      const question = {
        warehouse_id: warehouse.key,
        predict_start: predict!.start,
        predict_end: predict!.end,
        history_start: history!.start,
        history_end: history!.end,
        predict_amount,
      }
      const goods = await whileHere(underMask(() => store.buyPredict(question)))
      if (goods.length) {
        // The goods travel through the store, not through the page input, so they must be there
        // before the push.
        store.setOrderSubmit({ goods })
        return router.push(pageInput('stockOrderSubmit', { ...input, warehouse_id: warehouse.key }))
      }
      const isChanged = await askEither({
        title: '参考周期内未计算出物品使用量',
        confirmBtn: { text: '重新修改' },
        cancelBtn: { text: '返回' },
      })
      // The other answer leaves the page and all entries as they are.
      if (!isChanged) back()
    })

  return { input, form, chooseWarehouse, choosePeriod, next }
}
