import { onActivated, reactive } from 'vue'
import { $api } from '@/api'
import { isOn, usePageInput } from '@/composables/pageInput'
import { pickTime } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { Failure } from '@/types/reply'
import type { PriceType, RiderPriceRule, RiderPriceRuleTpl } from '@/types/rider'
import { hasFields, writeJson } from '@/utils/data'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast, underMask } from '@/utils/toast'
import { findFault, readRule } from './priceRule'

type Id = number | string
type Field = Exclude<keyof RiderPriceRule, 'out' | 'weight'>

interface Input {
  /** Id of the rule. It is empty for a new rule, as `schemeId` is for a new scheme. */
  id: Id
  schemeId: Id
  is_default: unknown
  type: Id
  /** The scheme's name and shops, which are stored with the rule. */
  title: string
  shops: Id[]
}

/** Makes or changes a rule of a pricing scheme. The default rule has no times. */
export function usePriceRule() {
  const input = usePageInput<Input>().value
  const { id = '', schemeId = '', title = '' } = input
  // After a reload, the shops are only in the local storage, where the scheme's page has put them.
  const shops = input.shops ?? getAppLocalStorage<Id[]>('selectedShopList')
  const isDefault = isOn(input.is_default)
  const type = Number(input.type ?? 0) as PriceType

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

  async function getRule() {
    if (!id) return readRule()
    const { data } = await $api.call<RiderPriceRule>('/rider/priceDetail/', { id })
    if (!hasFields(data)) throw { message: '计价规则不存在' } satisfies Failure
    return readRule({ id, ...data })
  }

  async function getForm() {
    const [{ data }, rule] = await Promise.all([
      $api.call<RiderPriceRuleTpl[]>('/rider/priceRuleTpl/'),
      getRule(),
    ])
    // A form without fields would save values that the user can't see.
    if (!hasFields(data)) throw {}
    const isAsked = ({ title, child }: RiderPriceRuleTpl) =>
      hasFields(child) && !(isDefault && title === '时间段')
    const groups = data!.filter(isAsked)
    return { groups, rule: reactive(rule) }
  }
  const form = useLoad(getForm)

  /** The value of a field, by the name that the service uses. */
  const valueOf = (field: string) => form.data!.rule[field as Field]

  function setNumber(field: string, value: Id) {
    const { rule } = form.data!
    Object.assign(rule, { [field]: value })
    // The first surcharge begins where the base price ends.
    if (field === 'base_distance') rule.out[0]!.out_distance = value
  }

  let earliestEnd = '00:00'
  async function chooseTime(field: string, title?: string) {
    const { rule } = form.data!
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

  const save = () =>
    submit(async () => {
      const { rule } = form.data!
      const fault = findFault(rule, type, isDefault)
      if (fault) return $toast(fault)
      const is_default = isDefault ? '1' : '0'
      const fields = {
        content: writeJson({ ...rule, is_default }),
        scheme: JSON.stringify({ id: schemeId, is_default, title, shops }),
      }
      const send = () => underMask(() => $api.call<Id>('/rider/submitPrice/', fields))
      const { data } = await (id ? send() : sendOrWarn(send, '计价规则', look))
      savedId = data ?? savedId
      $toast('保存设置成功')
      // Nothing is stored if the user has left before the reply: another scheme would take the id for its own.
      if (back()) noteScheme()
    })

  return { form, type, valueOf, setNumber, chooseTime, save }
}
