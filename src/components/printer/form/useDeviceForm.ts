import { computed, ref, type Ref } from 'vue'
import { showFailure } from '@/api'
import { formFields } from '@/api/formFields'
import type { Fields } from '@/api/HttpRequest'
import type { Key } from '@/components/kit/choices'
import { usePageInput } from '@/composables/pageInput'
import { pickMany } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useKeep } from '@/composables/useKeep'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useShopStore } from '@/store/modules/shop'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import type { ShopDetail } from '@/types/shop'
import { partsOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { $toast } from '@/utils/toast'

interface Device {
  id: Key
  machine_code: string
  machine_sign: string
  shop_id: Key | Key[]
}

/** What the service writes for "all shops". */
const ALL = '0'

interface DeviceForm<Own> {
  /** The word for the device in messages to the user. */
  noun: string
  /** The fields of a new device. Values that the page was given replace these. */
  blank: Own
  load: (id: Key) => Promise<Partial<Own> | undefined>
  /** Runs while the device loads; if it fails, the form can still be used. */
  prepare?: () => Promise<unknown>
  /** Gives the fields to send, if they differ from the device's own fields. */
  fieldsOf?: (device: Own) => object
  /** The fields that can't be empty, each with the message that asks for it. */
  required: Record<string, string>
  /** Resolves to false when nothing was saved. */
  send: (fields: Fields) => Promise<unknown>
  onSaved?: (fields: Fields) => void
  remove: (id: Key) => Promise<unknown>
}

/**
 * What the forms of printers and cloud boxes share: loading, the shops that a device serves, saving and
 * deleting. The page and its form stay alive while the user is on another page.
 */
export function useDeviceForm<Own extends Device>(form: DeviceForm<Own>) {
  useKeep()
  const input = usePageInput<Record<string, unknown>>().value
  const isKnown = Number(input.id) > 0
  const back = useBack()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  const given = Object.fromEntries(Object.entries(input).filter(([field]) => field in form.blank))
  // A known device keeps to the fields that the service has of it.
  const device = ref(isKnown ? {} : { ...form.blank, ...given }) as Ref<Own>
  const shops = ref<ShopDetail[]>([])

  async function read(): Promise<Partial<Own>> {
    if (!isKnown) return {}
    const known = await form.load(input.id as Key)
    // Saving the empty form would add another device.
    if (!known?.id) throw { message: `${form.noun}不存在` } satisfies Failure
    return { ...known, shop_id: String(known.shop_id ?? '') || ALL }
  }
  const stored = storedRecord(() => device.value, read, [['machine_code', 'machine_sign']])
  async function loadShops() {
    shops.value = await useShopStore().getShopList()
  }
  const loaded = useLoad(async () => {
    await Promise.all([stored.load(), loadShops().catch(showFailure), form.prepare?.().catch(showFailure)])
    return true
  })

  const chosen = computed(() => {
    if (!shops.value.length) return []
    const served = String(device.value.shop_id)
    return served === ALL ? shops.value.map(({ id }) => id) : partsOf(served)
  })
  /** Compares the ids, not their number: a shop that no longer exists may still be among the chosen ones. */
  function hasAllShops(chosen: Key[]) {
    const ids = new Set(chosen.map(String))
    return ids.size > 0 && shops.value.every(({ id }) => ids.has(String(id)))
  }
  const shopText = computed(() =>
    hasAllShops(chosen.value) ? '全部门店' : `选择${chosen.value.length}个门店`,
  )

  async function chooseShops() {
    if (!shops.value.length) await whileHere(loadShops())
    const picked = await pickMany({
      title: '关联门店',
      options: shops.value,
      value: chosen.value,
      filterKey: 'title',
      searchPlaceholder: '请输入门店名称',
      zIndex: level.sheet,
    })
    device.value.shop_id = hasAllShops(picked) ? ALL : picked.join()
  }

  function findFault(fields: Fields) {
    if (!chosen.value.length) return '请选择关联门店'
    const isEmpty = (field: string) => String(fields[field] ?? '') === ''
    return Object.entries(form.required).find(([field]) => isEmpty(field))?.[1]
  }

  function ready() {
    const fields = formFields(form.fieldsOf?.(device.value) ?? device.value)
    // Keyboards and pasted texts add spaces, with which the service finds no device.
    for (const field of ['machine_sign', ...Object.keys(form.required)]) {
      const text = fields[field]
      if (typeof text === 'string') fields[field] = text.trim()
    }
    const message = findFault(fields)
    if (message) throw { message } satisfies Failure
    return fields
  }
  async function send(fields: Fields) {
    // Nobody says anything about an empty failure, and what the user has changed stays unsaved.
    if ((await form.send(fields)) === false) throw {} satisfies Failure
    return fields
  }
  const save = () =>
    submit(async () => {
      const fields = await stored.save(ready, send)
      $toast('保存成功')
      form.onSaved?.(fields)
      back()
    })

  /** Asks first, then has the service do something with the device. */
  const act = (title: string, request: (id: Key) => Promise<unknown>, done: string) =>
    submit(async () => {
      await $confirmNew({ title, titleAlign: 'center' })
      await request(device.value.id)
      $toast(done)
    })

  async function removeDevice(id: Key) {
    try {
      await form.remove(id)
    } catch {
      throw { message: '删除失败' } satisfies Failure
    }
    back()
  }
  const remove = () => act(`确认删除${form.noun}吗？`, removeDevice, '删除成功')

  return { isKnown, device, loaded, shopText, chooseShops, isSending, save, act, remove }
}

export type DeviceFormState<Own extends Device = Device> = ReturnType<typeof useDeviceForm<Own>>
