import { computed, reactive, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useControlRows } from '@/components/goods/control/useControlRows'
import { API_GOODS } from '@/config/settings'
import { PRICE_CHANNELS } from '@/lib/const/goods'
import type { NamedId } from '@/types/goods'

interface RuleRow {
  id: number | string
  /** "1": it holds in all stores. */
  rule_type: string
  content: string
  tag_names: string
}

type Filter = 'channel_id' | 'price_type' | 'tag' | 'rule_type'

const numbered = (texts: string[]) => texts.map((text, value) => ({ text, value }))
const priceTypes = numbered(['全部', '渠道', '分类', '价格区间', '分类+价格区间'])
const ruleTypes = numbered(['全部', '全局', '门店'])
const platforms = PRICE_CHANNELS.map(({ name, val }) => ({ text: name, value: val }))

/** The price rules, and what they are filtered by. */
export function useRules() {
  const shops = shallowRef<NamedId[]>([])
  $api
    .call<NamedId[]>(`${API_GOODS}/set/channelList/`)
    .then(({ data }) => (shops.value = data ?? []))
    .catch(showFailure)

  const filters = computed(
    (): { key: Filter; title: string; options: { text: string; value: string | number }[] }[] => [
      {
        key: 'channel_id',
        title: '选择门店',
        options: shops.value.map(({ id, name }) => ({ text: name, value: id })),
      },
      { key: 'price_type', title: '选择类型', options: priceTypes },
      { key: 'tag', title: '选择渠道', options: platforms },
      { key: 'rule_type', title: '选择规则', options: ruleTypes },
    ],
  )

  const chosen = reactive<Partial<Record<Filter, string | number>>>({})
  const list = useControlRows<RuleRow>({
    path: '/set/priceList/',
    size: 10,
    fields: () => ({ category: 0, status: 0, ...(chosen as Record<Filter, string | number>) }),
  })

  function choose(key: Filter, value: string | number) {
    chosen[key] = value
    void list.restart()
  }

  return { filters, chosen, choose, list }
}
