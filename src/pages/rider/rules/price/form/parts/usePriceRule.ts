import { computed, nextTick, onActivated, reactive } from 'vue'
import { $api } from '@/api'
import { isOn, usePageInput } from '@/composables/pageInput'
import { pickTime } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { Failure } from '@/types/reply'
import type { PriceType, RiderPriceRule, RiderPriceRuleTpl } from '@/types/rider'
import { deepClone, hasFields, writeJson } from '@/utils/data'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast } from '@/utils/toast'
import { latestScheme } from '../../parts/latestScheme'
import { checkSteps, fillSteps, findFault, readRule } from './priceRule'

type Id = number | string
type Field = Exclude<keyof RiderPriceRule, 'out' | 'weight'>

interface Input {
  /** Id of the rule. It is empty for a new rule, as `schemeId` is for a new scheme. */
  id: Id
  schemeId: Id
  is_default: unknown
  /** The scheme's name and shops, which are stored with the rule. */
  title: string
  shops: Id[]
  /** Whether the user has changed them on the scheme's page. */
  isRenamed: unknown
  hasNewShops: unknown
}

/** How longer distances are paid, as the fields of the form say. */
const typeOf = (groups: RiderPriceRuleTpl[]): PriceType =>
  groups.some(({ title }) => title === '区间加价') ? 2 : 1

/** Brings the step into view that a refused save has found incomplete: the last one, as the first may be empty. */
async function showStep(flag: string) {
  await nextTick()
  const fields = [...document.querySelectorAll<HTMLInputElement>(`.${flag} input`)]
  const step = fields.findLast(({ value }) => !value)?.closest('.card')
  step?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
}

/** Makes or changes a rule of a pricing scheme. The default rule has no times. */
export function usePriceRule() {
  const input = usePageInput<Input>().value
  const { id = '', schemeId = '', title = '' } = input
  // After a reload, the shops are only in the local storage, where the scheme's page has put them.
  const shops = input.shops ?? (getAppLocalStorage<Id[]>('selectedShopList') as Id[])
  const ownScheme = {
    title: isOn(input.isRenamed) ? title : undefined,
    shops: isOn(input.hasNewShops) ? shops : undefined,
  }
  const isDefault = isOn(input.is_default)

  /** Id of the scheme once a rule was saved, until then "0". */
  let savedId: Id = '0'
  /** Stores the scheme's id, name and shops for its page (`useScheme`), which reads them when the user comes back. */
  function noteScheme() {
    localStorage('newSchemeId', savedId)
    localStorage('schemeName', title)
    localStorage('selectedShopList', shops)
  }
  noteScheme()
  // While the form waited behind other pages, another scheme may have overwritten what `noteScheme` stores.
  onActivated(noteScheme)

  /** The form also holds its scheme's name and shops, as they are to be stored with the rule. */
  const rule = reactive({ ...readRule(), scheme: { title, shops } })
  let groups: RiderPriceRuleTpl[] = []
  const stored = storedRecord(
    () => rule,
    async () => {
      const [{ data: layout }, scheme, known] = await Promise.all([
        $api.call<RiderPriceRuleTpl[]>('/rider/priceRuleTpl/'),
        // On opening, they are as the scheme's page shows them.
        groups.length ? latestScheme(schemeId, ownScheme) : rule.scheme,
        id ? $api.call<RiderPriceRule>('/rider/priceDetail/', { id }) : undefined,
      ])
      // A form without fields would save values that the user can't see.
      if (!hasFields(layout)) throw {}
      // The distance prices in the form would get another meaning, and riders too little pay.
      if (groups.length && typeOf(layout!) !== typeOf(groups))
        throw { message: '加价方式已更改，请返回后重新设置' } satisfies Failure
      groups = layout!
      if (!known) return { scheme }
      if (!hasFields(known.data)) throw { message: '计价规则不存在' } satisfies Failure
      return { ...readRule({ id, ...known.data }), scheme }
    },
    [
      ['start_time', 'end_time'],
      ['base_distance', 'out'],
    ],
  )
  /** The groups of fields. */
  const form = useLoad(async () => {
    await stored.load()
    return groups.filter(({ title, child }) => hasFields(child) && !(isDefault && title === '时间段'))
  })
  const type = computed(() => typeOf(form.data ?? []))

  /** The value of a field, by the name that the service uses. */
  const valueOf = (field: string) => rule[field as Field]

  function setNumber(field: string, value: Id) {
    // The field also reports a value that it was given.
    if (value === valueOf(field)) return
    Object.assign(rule, { [field]: value })
    // The first surcharge begins where the base price ends.
    if (field === 'base_distance') rule.out[0]!.out_distance = value
  }

  let earliestEnd = '00:00'
  async function chooseTime(field: string, title?: string) {
    const isEnd = field === 'end_time'
    const time = await pickTime({ title, value: String(valueOf(field)), min: isEnd ? earliestEnd : '' })
    if (isEnd) return (rule.end_time = time)
    rule.start_time = earliestEnd = time
    rule.end_time = ''
  }

  const back = useBack()
  /** If no reply comes, leads to where the user can see if a new rule was saved: its scheme, or the list of schemes. */
  const look = useBack(schemeId ? 1 : 2)
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  function ready() {
    const message = findFault(rule, isDefault)
    if (message) throw { message } satisfies Failure
    const [fault] = Object.entries(checkSteps(rule, type.value))
    if (fault) {
      void showStep(fault[0])
      throw { message: fault[1] } satisfies Failure
    }
    const is_default = isDefault ? '1' : '0'
    const { scheme, ...content } = { ...deepClone(rule), is_default }
    fillSteps(content)
    return {
      content: writeJson(content),
      scheme: JSON.stringify({ id: schemeId, is_default, ...scheme }),
    }
  }
  const save = () =>
    submit(async () => {
      const send = (fields: ReturnType<typeof ready>) => $api.call<Id>('/rider/submitPrice/', fields)
      const { data } = await stored.save(ready, send, !id && '计价规则', look)
      savedId = data ?? savedId
      $toast('保存设置成功')
      // Nothing is stored if the user has left before the reply: another scheme would take the id for its own.
      if (back()) noteScheme()
    })

  return { form, rule, type, valueOf, setNumber, chooseTime, save }
}
