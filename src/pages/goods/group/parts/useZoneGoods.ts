import type { Query } from '@/api/HttpRequest'
import { chooseGroup, type GroupLink } from '@/components/goods/print/groups'
import { useGoodsStore } from '@/store/modules/goods'
import type { PrintGoods, PrintZone } from '@/types/printer'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { needTicked, underMask } from '@/utils/toast'

export const manageZones = ({ id, tag }: Query): GroupLink => ({
  text: '管理分区',
  to: { name: 'goodsGroupMap', query: { channelTag: String(tag), channelId: String(id) } },
})

/** Puts the ticked goods of an online shop into a print zone, or takes goods out of one. */
export function useZoneGoods() {
  const goods = useGoodsStore()
  const shopOf = ({ id = 0, tag = '' }: Query) => ({ channel_id: id, channel_tag: tag })

  /** Rejects if the user closes the sheet. `done` runs once the goods are saved, even if that is after closing. */
  async function bindGoods(params: Query, done = () => {}) {
    const shop = shopOf(params)
    const zones = listOf((await whileHere(underMask(() => goods.getGoodsGroupMap(shop)))).data)
    async function save(zone?: PrintZone['id']) {
      const ids = JSON.stringify(goods.checkIds)
      await goods.bindGoods({ ...shop, ids, group_ids: JSON.stringify([zone]) })
      const { name } = zones.find(({ id }) => id === zone) ?? {}
      // The page behind a search isn't reloaded, so change its rows here.
      for (const each of goods.checked.values()) Object.assign(each, { group_id: zone, group_name: name })
      goods.resetCheckIds()
      done()
    }
    await chooseGroup({ title: '选择分区', groups: zones, manage: manageZones(params), save })
  }

  async function unbindGoods(params: Query, ticked: PrintGoods[]) {
    needTicked(ticked, '请选择需要解绑的商品')
    await $confirmNew({ title: '确认解绑当前分区方案？解绑后将有可能影响打印内容' })
    const { group_id = 0 } = params
    const goods_id = JSON.stringify(ticked.map(({ id }) => id))
    await underMask(() => goods.unbindGoods({ ...shopOf(params), group_id, goods_id }))
    for (const each of ticked) Object.assign(each, { group_id: 0, group_name: '' })
  }

  return { bindGoods, unbindGoods }
}
