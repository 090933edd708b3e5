import { computed, shallowRef } from 'vue'
import { $api } from '@/api'
import { goodsRoot } from '@/api/orderRoot'
import { useLoad } from '@/composables/useLoad'
import { useAppStore } from '@/store/modules/app'
import type { Choice } from '@/types/app'
import type { CatalogGoods } from '@/types/orderForm'
import { listOf } from '@/utils/data'
import { wait } from '@/utils/timing'
import { underMask } from '@/utils/toast'

/** Where goods come from: the merchant's own catalogue, or an online shop with the `tag` of its platform. */
export interface GoodsSource extends Choice {
  tag?: string
}

interface Group {
  name?: string
  /** Only in the catalogue, where goods are requested group by group. */
  value?: number | string
  /** Only in an online shop, which sends its groups together with their goods. */
  goods?: CatalogGoods[]
}

interface Shelf {
  source: GoodsSource
  groups: Group[]
  /** Index of the open group. */
  group: number
  goods: CatalogGoods[]
}

const catalog: GoodsSource = { name: '本地商品', value: 1 }
const platforms = ['velmora', 'eleme', 'ebai', 'swiftbuy', 'ridavovov']

async function findSources(isAgain: boolean) {
  const app = useAppStore()
  let { channel } = app.orderConfig
  // Another phone may have added or removed online shops. If this request fails, the catalogue can still be used.
  if (isAgain || !channel?.length) {
    const index = await app.appIndex({ _q: ['order_config'], reset: true }).catch(() => undefined)
    channel = index?.order_config?.channel ?? channel
  }
  const shops = (channel ?? []) as GoodsSource[]
  return [catalog, ...shops.filter(({ tag = '' }) => platforms.includes(tag))]
}

async function catalogGoods(cate: Group['value'] = 0) {
  const { data } = await $api.call<CatalogGoods[]>('/goods/goodsList/', { cate })
  return listOf(data)
}

async function openSource(source: GoodsSource): Promise<Shelf> {
  const { tag, value: channel } = source
  if (!tag) {
    const { data } = await $api.call<Group[]>('/goods/group/')
    return { source, groups: listOf(data), group: 0, goods: await catalogGoods() }
  }
  const { data } = await $api.call<Group[]>(`${goodsRoot(tag)}/product/group/`, { channel, tag })
  const groups = listOf(data)
  // Reading a thousand goods takes long. Drawing them is a separate task, so that a tap needn't wait for both.
  await wait(0)
  return { source, groups, group: 0, goods: listOf(groups[0]?.goods) }
}

/** The goods on show in the picker. After a tap the old goods stay until all of the new ones are loaded. */
export function useGoodsShelf() {
  const sources = shallowRef<GoodsSource[]>([])

  let isAgain = false
  async function openFirst() {
    sources.value = await findSources(isAgain)
    isAgain = true
    return openSource(sources.value[1] ?? catalog)
  }

  let ask: () => Promise<Shelf> = openFirst
  const shelf = useLoad(() => underMask(ask))
  const source = computed(() => shelf.data?.source ?? sources.value[1] ?? sources.value[0])

  function show(next: typeof ask) {
    ask = next
    void shelf.load()
  }

  const chooseSource = (chosen: GoodsSource) => show(() => openSource(chosen))

  function chooseGroup(group: number) {
    const now = shelf.data!
    const { value, goods } = now.groups[group]!
    if (now.source.tag) shelf.data = { ...now, group, goods: listOf(goods) }
    else show(async () => ({ ...now, group, goods: await catalogGoods(value) }))
  }

  return { sources, source, shelf, chooseSource, chooseGroup }
}
