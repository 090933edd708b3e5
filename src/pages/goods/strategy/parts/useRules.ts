/*
 * Holds the filters of the price rule list and the list itself. A choice goes into the reactive
 * `chosen`, from which the list's request fields are built, and then restarts the list. The
 * options for stores are loaded from the service, the others are fixed.
 */
import { computed, reactive } from 'vue'
import { $api } from '@/api'
import { useControlRows } from '@/components/goods/control/useControlRows'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import { PRICE_CHANNELS } from '@/lib/const/goods'
import type { NamedId } from '@/types/goods'
import { listOf } from '@/utils/data'

interface RuleRow {
  id: number | string
  /** "1" means that the rule applies to all stores. */
  rule_type: string
  content: string
  tag_names: string
}

/**
 * The position in the array becomes the option's value, so reordering the texts changes what they
 * select: in `types`, 分类 is 2 and 价格区间 is 3.
 */
const numbered = (texts: string[]) => texts.map((text, value) => ({ text, value }))
const types = numbered(['全部', '渠道', '分类', '价格区间', '分类+价格区间'])
const platforms = PRICE_CHANNELS.map(({ name, val }) => ({ text: name, value: val }))
const reaches = numbered(['全部', '全局', '门店'])

/** The price rules and their filters. */
export function useRules() {
  const shops = useLoad(async () => {
    const { data } = await $api.call<NamedId[]>(`${API_GOODS}/set/channelList/`)
    return listOf(data).map(({ id, name }) => ({ text: name, value: id }))
  })
  const filters = computed(() => [
    { key: 'channel_id', title: '选择门店', options: shops.data ?? [] },
    { key: 'price_type', title: '选择类型', options: types },
    { key: 'tag', title: '选择渠道', options: platforms },
    { key: 'rule_type', title: '选择规则', options: reaches },
  ])

  const chosen = reactive<Record<string, string | number>>({})
  const list = useControlRows<RuleRow>({
    path: '/set/priceList/',
    size: 10,
    fields: () => ({ category: 0, status: 0, ...chosen }),
  })

  function choose(key: string, value: string | number) {
    // Must come before the restart, since the list's fields are read from `chosen`.
    chosen[key] = value
    void list.restart()
  }

  return { filters, chosen, choose, list }
}
