import { onActivated, reactive } from 'vue'
import { $api } from '@/api'
import { ownChanges } from '@/composables/ownChanges'
import { isOn, usePageInput } from '@/composables/pageInput'
import { pickTime } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { Failure } from '@/types/reply'
import type { PriceType, RiderPriceRule, RiderPriceRuleTpl } from '@/types/rider'
import { deepClone, hasFields, writeJson } from '@/utils/data'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast, underMask } from '@/utils/toast'
import { latestScheme } from '../../parts/latestScheme'
import { checkSteps, findFault, readRule } from './priceRule'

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
  /** Whether the user has changed them on the scheme's page. */
  isRenamed: unknown
  hasNewShops: unknown
}

/** Makes or changes a rule of a pricing scheme. The default rule has no times. */
export function usePriceRule() {
  const input = usePageInput<Input>().value
  const { id = '', schemeId = '', title = '' } = input
  // After a reload, the shops are only in the local storage, where the scheme's page has put them.
  const shops = input.shops ?? getAppLocalStorage<Id[]>('selectedShopList')
  const ownScheme = {
    title: isOn(input.isRenamed) ? title : undefined,
    shops: isOn(input.hasNewShops) ? (shops as Id[]) : undefined,
  }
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
    changes.begin(rule)
    return { groups, rule: reactive(rule) }
  }
  const changes = ownChanges(
    () => form.data!.rule,
    [
      ['start_time', 'end_time'],
      ['base_distance', 'out'],
    ],
  )
  const form = useLoad(getForm)

  /** The value of a field, by the name that the service uses. */
  const valueOf = (field: string) => form.data!.rule[field as Field]

  function setNumber(field: string, value: Id) {
    const { rule } = form.data!
    // The field also reports a value that it was given.
    if (value === valueOf(field)) return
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

  const is_default = isDefault ? '1' : '0'
  /** The rule as it is sent. */
  function ready() {
    const { rule } = form.data!
    const message = findFault(rule, type, isDefault)
    if (message) throw { message } satisfies Failure
    const content = { ...deepClone(rule), is_default }
    // Fills in what was left out.
    checkSteps(content, type)
    return content
  }

  /** Rule and scheme as they are to be saved: what the user hasn't changed is as the service has it now. */
  async function latest() {
    const [rule, scheme] = await Promise.all([getRule(), latestScheme(schemeId, ownScheme)])
    changes.takeNews(rule)
    return {
      content: writeJson(ready()),
      scheme: JSON.stringify({ id: schemeId, is_default, ...scheme }),
    }
  }

  const save = () =>
    submit(async () => {
      ready()
      const send = () =>
        underMask(async () => {
          const fields = await latest().catch((failure: Failure) => {
            // Only the reading has failed, so nobody needs the warning that a new rule may exist already.
            throw Object.assign(failure, { isUnsent: true })
          })
          return changes.save(() => $api.call<Id>('/rider/submitPrice/', fields))
        })
      const { data } = await (id ? send() : sendOrWarn(send, '计价规则', look))
      savedId = data ?? savedId
      const isHere = back()
      // Nothing is stored if the user has left before the reply: another scheme would take the id for its own. Then the
      // page of a new scheme doesn't show the rule.
      if (isHere) noteScheme()
      $toast(isHere || schemeId ? '保存设置成功' : '保存设置成功，请在计价规则列表中查看')
    })

  return { form, type, valueOf, setNumber, chooseTime, save }
}
