/*
 * Keeps a merchant's groups of online shops and remembers which group each account works in.
 * Groups, the next id and the accounts' choices all live in the state from `catalogueOf`. Saving
 * and deleting go through `changeable`, which protects the main group, and `readGroup` checks a
 * form before anything is stored. Deleting a group also clears the choice of accounts that worked
 * in it.
 */
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { GroupPlatform, OwnShopGroup } from '@/types/goods'
import { catalogueOf } from '../goods'
import { found, refuse } from '../reply'
import type { DemoShopGroup } from '../seed/goodsCatalogue'
import { area, type Call } from '../service'
import { onlineName } from '../shops'
import type { Merchant } from '../world'

const groupWith = (merchant: Merchant, id?: string) =>
  found(
    catalogueOf(merchant).groups.find((group) => String(group.id) === id),
    '分组不存在',
  )

function changeable(merchant: Merchant, id?: string) {
  const group = groupWith(merchant, id)
  if (group.isMain) throw refuse('主分组不可修改')
  return group
}

const showGroup = ({ id, name, type, tags, channels, isMain }: DemoShopGroup): OwnShopGroup => ({
  id,
  name,
  type,
  tags: tags.join(),
  channels: channels.join(),
  is_main: isMain ? '1' : '0',
})

/**
 * Splitting an empty text gives one empty entry, which the filter removes.
 */
const split = (text = '') => text.split(',').filter(Boolean)

/** Checks the form of a shop group, and returns the group. */
function readGroup({ merchant, fields }: Call): Omit<DemoShopGroup, 'id'> {
  const { id, name, type = '' } = fields
  if (!name) throw refuse('请输入分组名称')
  // The group being edited may keep its own name, hence the comparison of ids.
  if (catalogueOf(merchant).groups.some((group) => group.name === name && String(group.id) !== id))
    throw refuse('分组名称已存在')
  const tags = split(fields.tags)
  if (!['1', '2'].includes(type) || !tags.length) throw refuse('请选择渠道')
  const chosen = split(fields.channels)
  // Going through the merchant's shops drops unknown and repeated ids and keeps the merchant's
  // order.
  const channels = merchant.channels.filter(({ id: shop }) => chosen.includes(String(shop)))
  // Type "2" needs at least one shop, while type "1" may be saved with none.
  if (type === '2' && !channels.length) throw refuse('请选择门店')
  return { name, type, tags, channels: channels.map((shop) => shop.id) }
}

/** Groups of online shops. An account works in one of them at a time. */
export default area(({ goods }) => {
  goods.post('/group/channelGroup/', ({ merchant }) =>
    catalogueOf(merchant).groups.map(({ id, name }) => ({ id, name })),
  )
  goods.post(
    '/group/getSelectedGroup/',
    ({ merchant, account }) => catalogueOf(merchant).groupOf.get(String(account.id)) ?? 0,
  )
  goods.post('/group/changeGroup/', ({ merchant, account, fields }) => {
    // `groupWith` refuses an unknown id before the choice is stored. The group's own id is stored,
    // as the deletion below compares with it.
    catalogueOf(merchant).groupOf.set(String(account.id), groupWith(merchant, fields.id).id)
  })

  goods.get('/group/list/', ({ merchant }) => catalogueOf(merchant).groups.map(showGroup))
  goods.get('/group/detail/', ({ merchant, fields }) => showGroup(groupWith(merchant, fields.id)))
  goods.get('/group/tagChannels/', ({ merchant }) => {
    const data: Record<string, GroupPlatform> = {}
    for (const shop of merchant.channels) {
      data[shop.tag] ??= { name: CHANNEL_NAME_MAP[shop.tag] ?? shop.tag, disabled: 0, channels: [] }
      data[shop.tag]!.channels!.push({ id: shop.id, name: onlineName(merchant, shop), disabled: 0 })
    }
    return { data, selectType: 0 }
  })
  goods.post('/group/save/', (call) => {
    const state = catalogueOf(call.merchant)
    const { id } = call.fields
    // Both checks run before `Object.assign` writes, so a refused form leaves the group as it was.
    // The form's result has neither `id` nor `isMain`, so these survive an edit.
    if (Number(id)) Object.assign(changeable(call.merchant, id), readGroup(call))
    else state.groups.push({ id: state.nextGroup++, ...readGroup(call) })
  })
  goods.post('/group/delete/', ({ merchant, fields }) => {
    const state = catalogueOf(merchant)
    const gone = changeable(merchant, fields.id)
    state.groups = state.groups.filter((group) => group !== gone)
    // Without this, accounts would go on pointing to a group that is gone. A map allows entries to
    // be deleted while it is being walked through.
    for (const [account, id] of state.groupOf) if (id === gone.id) state.groupOf.delete(account)
  })
})
