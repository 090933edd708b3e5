import { reactive } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useLogisticBinding } from '@/components/logistic/binding/useLogisticBinding'
import { useCustomerService } from '@/components/service/useCustomerService'
import { followed } from '@/composables/listChanges'
import { useFresh } from '@/composables/useFresh'
import { isOn, usePageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { sendFrom } from '@/composables/sendButtons'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useMissed } from '@/composables/useMissed'
import { useStatistic } from '@/composables/useStatistic'
import { level } from '@/styles/tokens'
import type { LogisticEntry, TemplateField } from '@/types/logistic'
import type { ProviderSetting, SettingGroup, SettingItem } from '@/types/logisticSetting'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { $toast, ownMask, underMask } from '@/utils/toast'
import LogisticService from './LogisticService.vue'
import { changeOf, type Choices, choicesOf, namesOf, needsCheck, type SettingChange } from './settingItems'

interface SettingInput extends LogisticEntry {
  shop_id: number | string
  /** The page from which this one was opened. */
  parentName: string
}

const page = 'logisticSetting'

/** A courier company's settings for one of the merchant's shops. Each change is saved at once. */
export function useProviderSetting() {
  const back = useBack()
  const input = usePageInput<SettingInput>()
  const { contactService } = useCustomerService()
  const openedFrom = () => input.value.parentName ?? ''
  const { moduleClick } = useStatistic(openedFrom)

  const about = () => ({ tag: input.value.tag ?? '', shop_id: input.value.shop_id ?? 0 })

  async function askTemplate() {
    const { data } = await $api.call<SettingGroup[]>('/logistic/settingTpl/', about())
    return listOf(data).filter(({ type, item }) => type !== 'btns' && item?.length)
  }

  const account = () => [input.value.id, input.value.tag, input.value.shop_id].join()
  /** The id that came with the settings, and for which account: the page may have been opened without one. */
  let known: { of?: string; id?: ProviderSetting[string] } = {}
  /** The account that the user wanted to replace: from then on, its id may be out of date. */
  let replaced: string | undefined

  async function askSetting() {
    const of = account()
    const id = (replaced !== of && ((known.of === of && known.id) || input.value.id)) || 0
    const { data } = await $api.call<ProviderSetting>('/logistic/settingData/', { id, ...about() })
    known = { of, id: data?.id }
    return data ?? {}
  }

  /** Loads everything again for another account: the settings on screen must not be saved to the wrong account. */
  const loaded = useLoad(async () => {
    const [groups, setting] = await Promise.all([askTemplate(), askSetting()])
    return reactive({ groups, setting })
  }, account)
  // The mask blocks changes until the settings on screen are up to date.
  useFresh(() => loaded.data && underMask(loaded.load))
  // If the answer to a change got lost, the settings on screen may have failed to load after that, too.
  useMissed(loaded.load)

  const shopId = () =>
    Number(loaded.data?.setting.shop_id) > 0 ? loaded.data!.setting.shop_id! : about().shop_id
  const { onClickLogistic, openForm } = useLogisticBinding({
    page,
    openedFrom,
    shopId,
    contact: () => contactService(page),
  })

  /** Asks the service what else a change alters. Rejects if the user doesn't want that. */
  async function check(fields: Fields) {
    const ask = () => $api.call<{ success?: boolean; tip?: string }>('/logistic/ckSubmit/', fields)
    const isHere = onThisView()
    const { data } = await underMask(ask)
    if (data?.tip && !isOn(data.success)) {
      if (!isHere()) throw { message: '设置未保存，请重新操作' } satisfies Failure
      await $confirmNew({ title: data.tip })
    }
    return data
  }

  /** Saves a change; rejects if that fails. `change` goes to the service, `values` into the settings on screen. */
  async function submit(change: SettingChange, values: Choices) {
    const record = loaded.data!
    const mask = ownMask()
    const fields = { id: record.setting.id ?? 0, ...change, ...about() }
    const entailed = needsCheck(change) ? await check(fields) : {}
    await mask(() => $api.call('/logistic/settingSubmit/', fields))
    $toast('设置成功')
    // The change is saved, so it is shown even if the settings can't be loaded again.
    for (const [field, value] of Object.entries({ ...entailed, ...values })) {
      if (field in record.setting) record.setting[field] = String(value ?? '')
    }
  }

  /** Shows the new value at once, and the stored one again when it can't be saved. */
  async function change(field: string, val: number | string) {
    const record = loaded.data!
    const stored = record.setting[field]
    record.setting[field] = val
    try {
      await followed(() => submit({ field, val }, { [field]: val }))
    } catch (error) {
      record.setting[field] = stored
      throw error
    }
  }

  async function pick({ label, field, options }: SettingItem) {
    const { key } = await pickOne({
      title: `请选择${escapeText(label)}`,
      itemData: namesOf(options),
      value: loaded.data!.setting[field] ?? 0,
      zIndex: level.drawer,
    })
    await change(field, key)
  }

  /** Lets the user choose an option with its details, in a sheet that explains the options. */
  function pickService(item: SettingItem) {
    const record = loaded.data!
    const params = reactive(choicesOf(item, record.setting))
    return openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, () => submit(changeOf(item, params), params))
      return {
        title: `请选择${escapeText(item.label)}`,
        component: LogisticService,
        options: { params, data: item, buttons: [{ text: '确认', class: 'primary', cb: confirm }] },
        showFooter: true,
        beforeClose,
        zIndex: level.sheet,
      }
    })
  }

  return {
    input,
    loaded,

    async choose(item: SettingItem, { flag }: SettingGroup) {
      if (Number(item.disabled) === 1) return
      await (flag === 'logistic_service' ? pickService(item) : pick(item))
    },

    async turn(field: string, state: boolean | 0) {
      void moduleClick({ module: 'LogisticOpenStatus' })
      await change(field, state ? 1 : 0)
    },

    fillIn({ item }: SettingGroup) {
      const { tag, name } = input.value
      replaced = account()
      return openForm(item as TemplateField[], { tag, logistic_tag: tag, logistic_name: name })
    },

    /** Replaces the shop's account with the courier company by another one. */
    changeAccount() {
      replaced = account()
      return onClickLogistic(input.value as LogisticEntry, { is_rebind: true })
    },

    /** Unbinds the courier company from the shop. */
    async release() {
      const { tag: channel, shop_id } = about()
      const id = loaded.data?.setting.id ?? 0
      await followed(() => underMask(() => $api.call('/logistic/release/', { id, channel, shop_id })))
      $toast('取消成功')
      back()
    },
  }
}
