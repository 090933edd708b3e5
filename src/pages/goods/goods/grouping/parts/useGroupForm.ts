import { reactive } from 'vue'
import { $api } from '@/api'
import type { Key } from '@/components/kit/choices'
import { pickMany, pickOne } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import type { GroupPlatform, OwnShopGroup } from '@/types/goods'
import { hasFields, listOf, partsOf } from '@/utils/data'

/** The conditions by which shops belong to a group, by the group's type. */
export const conditions: Record<string, string> = { 1: '渠道', 2: '门店' }

/** Some merchants may use only one condition: its type, by the `selectType` that the service sends. */
const onlyCondition: Record<string, string> = { 1: '2', 2: '1' }

interface Platforms {
  data?: Record<string, GroupPlatform>
  selectType?: Key
}

type Choice = NonNullable<GroupPlatform['channels']>[number]

/** Form for a group of shops. The id is 0 until the group is saved. */
export function useGroupForm(id: OwnShopGroup['id']) {
  const isNew = !Number(id)
  const form = reactive({ name: '', type: '', tags: [] as Key[], channels: [] as Key[] })

  const stored = storedRecord(
    () => form,
    async () => {
      if (isNew) return {}
      const { data } = await $api.call<OwnShopGroup>(`${API_GOODS}/group/detail/`, { id }, 'get')
      if (!hasFields(data)) throw { message: '分组不存在' }
      const { name = '', type = '', tags, channels } = data!
      return { name, type: String(type), tags: partsOf(tags), channels: partsOf(channels) }
    },
    [['type', 'tags', 'channels']],
  )
  const platforms = useLoad(async () => {
    const { data } = await $api.call<Platforms>(`${API_GOODS}/group/tagChannels/`, {}, 'get')
    // A saved group can only be changed once it has loaded. What the user has filled in for a new one stays.
    if (!isNew) await stored.load()
    return data ?? {}
  })

  async function chooseType() {
    const only = onlyCondition[String(platforms.data?.selectType)]
    const itemData = Object.fromEntries(Object.entries(conditions).filter(([type]) => !only || type === only))
    const { key } = await pickOne({ title: '选择条件', itemData, value: form.type })
    form.type = String(key)
    void platforms.load()
  }

  const choose = (what: string, value: Key[], options: Choice[]) =>
    pickMany({
      title: `选择${what}`,
      value,
      options,
      titleKey: 'name',
      filterKey: 'name',
      searchPlaceholder: `请输入${what}名称`,
      selectTypeName: what,
      isAll: false,
    })

  async function chooseTags() {
    const rows = Object.entries(platforms.data?.data ?? {})
    const options = rows.map(([id, { name, disabled }]) => ({ id, name, disabled }))
    form.tags = await choose('渠道', form.tags, options)
  }

  /** Asks for shops of the chosen platforms. */
  async function chooseChannels() {
    const options = form.tags.flatMap((tag) => listOf(platforms.data?.data?.[tag]?.channels))
    form.channels = await choose('门店', form.channels, options)
  }

  const { isSending, submit } = useSubmit()
  const back = useBack()
  holdBackWhile(isSending)
  function ready() {
    // Phone keyboards add a blank after suggested words.
    const name = form.name.trim()
    if (!name) throw { message: '请输入分组名称' }
    if (!Number(form.type)) throw { message: '请选择分组条件' }
    if (!form.tags.length) throw { message: '请选择渠道' }
    if (form.type === '2' && !form.channels.length) throw { message: '请选择门店' }
    return { id, ...form, name }
  }
  const save = () =>
    submit(async () => {
      const send = (group: ReturnType<typeof ready>) => $api.call(`${API_GOODS}/group/save/`, group)
      await stored.save(ready, send, isNew && '门店分组')
      back()
    })

  return { form, isNew, platforms, chooseType, chooseTags, chooseChannels, save }
}
