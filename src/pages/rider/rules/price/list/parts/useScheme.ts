import { reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useFresh } from '@/composables/useFresh'
import { isOn, pageInput, usePageInput } from '@/composables/pageInput'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { PriceType, RiderPriceRow, RiderPriceScheme } from '@/types/rider'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisPage, whileHere } from '@/utils/layers'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast } from '@/utils/toast'
import { latestScheme } from '../../parts/latestScheme'
import { useSchemeShops, type ShopDraft } from './useSchemeShops'

type Id = number | string

interface Draft extends ShopDraft {
  /** The name on show. */
  name?: string
  isRenamed?: boolean
}

interface Input {
  def: Id
  id: Id
  /** What the user has filled in but not saved yet. */
  draft: Draft
}

/** Takes what the rule form has stored: the id of the scheme, or "0" if no rule was saved. */
function takeNewId() {
  const id = localStorage('newSchemeId') ?? ''
  localStorage('newSchemeId', '')
  return id
}

const listed = <T>(key: string) => Object.values(getAppLocalStorage<Record<string, T>>(key)) as T[]

/** A pricing scheme: its name and shops, which are saved together, and its rules, which are saved one by one. */
export function useScheme() {
  const router = useRouter()
  const { def = 0, id: givenId = '', draft: givenDraft = {} } = usePageInput<Input>().value
  const isDefault = isOn(def)

  const newId = takeNewId()
  const id = Number(newId) > 0 ? newId : String(givenId)
  // A new scheme is stored with its first rule. Its id replaces the empty one in the address: otherwise a
  // second scheme would be made when the user comes back here again.
  if (id !== String(givenId))
    void router.replace(pageInput('riderRulesPriceList', { def, id, draft: givenDraft }))

  const draft = reactive(givenDraft)
  const isOther = (scheme: RiderPriceScheme) => String(scheme.id) !== id
  if (newId === '0') {
    // After a reload the draft is lost.
    if (draft.name === undefined) draft.shops = listed<Id>('selectedShopList').map(String)
  } else if (newId) {
    // The service has stored name and shops together with the rule.
    draft.shops = undefined
    draft.isRenamed = false
  }
  const shops = useSchemeShops(id, draft, isDefault)

  const name = ref((draft.name ??= localStorage('schemeName') ?? ''))
  draft.isRenamed ??= listed<RiderPriceScheme>('schemeList').every(
    (scheme) => isOther(scheme) || scheme.title !== name.value,
  )
  // The page of another scheme may have overwritten this entry.
  localStorage('schemeName', name.value)
  function rename(text: string | number) {
    // The field also reports the value that it was given.
    if (text === name.value) return
    name.value = draft.name = String(text)
    draft.isRenamed = true
    localStorage('schemeName', name.value)
  }

  const rules = useLoad(async () => {
    if (!id) return { rows: [], type: 0 as PriceType }
    const fields = { scheme_id: id }
    const { data } = await $api.call<{ data?: RiderPriceRow[]; price_type?: Id }>('/rider/price/', fields)
    return { rows: listOf(data?.data), type: Number(data?.price_type ?? 0) as PriceType }
  })
  useFresh(() => Promise.all([rules.load(), shops.renew()]))

  async function isComplete(askForShops: string) {
    const names = listed<RiderPriceScheme>('schemeList').filter(isOther)
    if (!name.value) $toast('请填写规则名称')
    else if (names.some(({ title }) => title === name.value)) {
      name.value = ''
      $toast('规则名称已存在,请重新填写')
    } else if (await shops.areKnown()) {
      // The default scheme pays in all shops without one of their own: nobody chooses any for it.
      if (isDefault || shops.chosen.value.length) return true
      $toast(askForShops)
    }
    return false
  }

  /** Opens the form of a rule; without `rule`, the form for a new one. */
  async function openRule(rule?: RiderPriceRow) {
    if (!(await whileHere(isComplete('请先选择门店')))) return
    const scheme = { schemeId: id, title: name.value, shops: shops.chosen.value }
    const given = { id: rule?.id ?? '', is_default: rule?.is_default ?? false }
    const changed = { isRenamed: draft.isRenamed, hasNewShops: !!draft.shops }
    await router.push(pageInput('riderRulesPriceForm', { ...given, ...scheme, ...changed }))
  }

  const back = useBack()
  const { isSending, submit, underMask } = useSubmit()
  holdBackWhile(isSending)

  const ask = () => $confirmNew({ title: '确定要删除当前计价规则吗?' })

  const removeRule = (rule: RiderPriceRow) =>
    submit(async () => {
      await ask()
      await underMask(() => $api.call('/rider/priceDelete/', { id: rule.id }))
      $toast('删除成功')
      await rules.load()
    })

  const remove = () =>
    submit(async () => {
      await ask()
      await underMask(() => $api.call('/rider/priceSchemeDelete/', { id }))
      $toast('删除成功')
      back()
    })

  const save = () =>
    submit(async () => {
      const isHere = onThisPage()
      if (!(await isComplete('请选择门店后保存'))) {
        // Who has left while the shops were loading believes that all is saved.
        if (!isHere()) $toast('计价规则未保存，请重新操作')
        return
      }
      const own = {
        title: draft.isRenamed ? name.value : undefined,
        shops: draft.shops && shops.chosen.value,
      }
      const send = () =>
        underMask(async () => {
          const scheme = { id, is_default: def, ...(await latestScheme(id, own)) }
          return $api.call('/rider/submitPriceScheme/', { scheme: JSON.stringify(scheme) })
        })
      await (id ? send() : sendOrWarn(send, '计价规则', back))
      $toast(id ? '保存成功' : '添加成功')
      back()
    })

  return { id, isDefault, name, rename, shops, rules, openRule, removeRule, remove, save }
}
