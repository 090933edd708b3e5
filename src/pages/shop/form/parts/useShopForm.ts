/*
 * Loads one shop into a form, checks and sends what was edited, and deletes the shop. storedRecord
 * connects the form with the service: its load fills the form through fillForm, and its save takes
 * the shop from ready and hands it to a callback that submits it. A save that got its reply ends
 * in one of three ways: refusals are shown and the page stays, a moved shop leads to
 * tellProviders, and otherwise the form goes back. Faults are thrown as a Failure with a message
 * for the user.
 */
import { ref } from 'vue'
import { useJuhe } from '@/components/logistic/juhe/useJuhe'
import { useMapAddress } from '@/components/map/useMapAddress'
import { useMap } from '@/composables/map/useMap'
import { usePageInput } from '@/composables/pageInput'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { judgeBrand, usePermission } from '@/composables/usePermission'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { useAppStore } from '@/store/modules/app'
import { useShopStore } from '@/store/modules/shop'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import type { ShopBinding, ShopDetail } from '@/types/shop'
import { $confirmNew, $createDialog } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { onThisPage, whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $toast } from '@/utils/toast'
import { fillForm, findFault, hasMoved, newShop, place, shopNumber } from './shopForm'

const refusedTips =
  '门店中以下聚合配送将无法使用新地址发配送，建议根据提示内容再次编辑后重新保存，忽略不处理的话将使用旧地址进行发单'

/** What else is lost when the shop is deleted. */
function lossOf({ bind_channel, bind_logistic }: ShopBinding) {
  // bind_logistic matters only when bind_channel is 1. Number() also accepts the flags as text,
  // such as '1'.
  if (Number(bind_channel) !== 1) return '删除后将不可恢复！'
  return Number(bind_logistic) === 1
    ? '该门店已关联渠道分单门店和配送，删除后将解除渠道关联并自动分单，同时删除配送。'
    : '该门店已关联渠道分单门店，删除后将解除渠道关联并自动分单！'
}

/** Adds, changes or deletes a shop. */
export function useShopForm() {
  const { id = 0, parentName = '' } = usePageInput<{ id: number | string; parentName: string }>().value
  // A missing, empty or zero id means a new shop. From the route's query the id is text, such as
  // '301'.
  const isEdit = Number(id) > 0
  const shops = useShopStore()
  const app = useAppStore()
  const { isBaidu, mapFields } = useMap()
  const { mapAddressSelector } = useMapAddress()
  const { premissionCheck } = usePermission()
  const { juheStatusPopup } = useJuhe('shopForm')
  const { moduleClick, moduleView } = useStatistic(parentName)
  const { isSending, submit, underMask } = useSubmit()
  const back = useBack()
  holdBackWhile(isSending)

  // A copy, because edits would otherwise write into newShop, from which fillForm takes its
  // blanks.
  const form = ref({ ...newShop })
  /** The shop with all its fields, as last read. */
  let latest: Partial<ShopDetail> = newShop
  const stored = storedRecord(
    () => form.value,
    async () => {
      if (!isEdit) return {}
      // Keeps the whole reply, while the form gets only the fields of newShop. The event in save
      // needs the rest.
      latest = await shops.getShopDetail(id)
      // Saving the empty form would add another shop.
      if (!latest.id) throw { message: '门店不存在' } satisfies Failure
      return fillForm(latest)
    },
    [place],
  )
  const loaded = useLoad(stored.load)

  async function chooseAddress() {
    const shop = form.value
    const point = (field: string) => shop[field as 'longitude']
    const chosen = mapAddressSelector({
      address: {
        code: shop.city,
        longitude: point(mapFields.value.longitude),
        latitude: point(mapFields.value.latitude),
        map_address: shop.address,
      },
    })
    // The selector has already been started and is awaited only below, so the permission check
    // doesn't hold up the choice.
    if (judgeBrand() === 'huawei') void premissionCheck('ACCESS_FINE_LOCATION')
    const { name, address, longitude, latitude } = await chosen
    Object.assign(shop, {
      address: name,
      address_detail: address,
      [mapFields.value.longitude]: longitude,
      [mapFields.value.latitude]: latitude,
    })
  }

  /** Some courier companies store the shop's address themselves, and only their own app can change it. */
  async function tellProviders() {
    const providers = await underMask(() => shops.shopSync({ id }))
    // With no provider to name, the form goes back at once; otherwise it does so when the dialog
    // is confirmed.
    if (!providers.length) return back()
    const names = providers.map(({ name }) => escapeText(name)).join('、')
    $createDialog({
      content:
        `门店地址已修改，<b>${names}</b> 配送还需登录配送APP进行修改，否则发单依旧使用的原地址！` +
        '<br>如有疑问，请联系配送对应的业务经理',
      confirmBtn: { text: '知道了' },
      maskClosable: true,
      zIndex: level.dialog,
      onConfirm: back,
    }).show()
  }

  /**
   * Order pages offer the merchant's shops to choose from. Their list is renewed even without an answer, as
   * the change may have been made.
   */
  const changeShop = <T>(change: Promise<T>) => change.finally(() => void app.renewChoices())

  /** The shop as it is sent. */
  function ready(): ShopDetail {
    const mobile = shopNumber(String(form.value.mobile))
    // The flag follows the map in use at each save: 0 on Baidu, else 1. findFault then checks the
    // pair of coordinates that mapFields names for this map.
    const shop: ShopDetail = { ...form.value, mobile, use_gcj02: isBaidu.value ? 0 : 1 }
    const message = findFault(shop, mapFields.value)
    if (message) throw { message } satisfies Failure
    return shop
  }

  const save = () =>
    submit(async () => {
      // Taken before the first request, since it has to mean the page on which the save began.
      const isHere = onThisPage()
      // Returns the shop with the reply, because the one that is sent can differ from what ready
      // made: it may include a colleague's changes.
      const change = async (shop: ShopDetail) => {
        void moduleClick({ module: 'ShopListSubmit' })
        return { shop, ...(await changeShop(shops.shopSubmit(shop))) }
      }
      // A new shop passes the name of the list where the user should look if the answer gets lost,
      // before adding it a second time.
      const { shop, data: refused } = await stored.save(ready, change, !isEdit && '门店列表')
      // Refusals end the save here, so neither the toast nor the event below follows.
      if (refused?.length) {
        if (isHere()) return juheStatusPopup({ list: { data: refused, isEdit: true }, tips: refusedTips })
        const reasons = refused.map(({ name, msg }) => `<br>${escapeText(`${name}：${msg}`)}`)
        const message = refusedTips + reasons.join('')
        // Not awaited, so the save doesn't last until the alert is closed on the other page.
        return void $confirmNew({ type: 'alert', title: escapeText(shop.title), message })
      }
      $toast('门店信息保存成功')
      eventBus.$emit('shopSaved', { ...latest, ...shop })
      void moduleView({ module: 'ShopListSubmitSuccess' })
      // Only an existing shop has a former place. Coordinates are compared as numbers, so '120.14'
      // and 120.14 are the same place.
      if (isEdit && hasMoved(shop, loaded.data!, mapFields.value)) await tellProviders()
      else back()
    })

  const remove = () =>
    submit(async () => {
      void moduleClick({ module: 'ShopListDelete' })
      // Read first, because the question names what goes with the shop. The deletion waits for the
      // question to be confirmed.
      const binding = await whileHere(underMask(() => shops.shopBindInfo({ shop_id: id })))
      await $confirmNew({ title: `是否确认删除该条数据？<br>${lossOf(binding)}`, titleAlign: 'center' })
      await underMask(() => changeShop(shops.shopDelete({ id })))
      $toast('门店已删除')
      eventBus.$emit('shopDeleted', id)
      back()
    })

  return { isEdit, form, loaded, chooseAddress, isSending, save, remove }
}
