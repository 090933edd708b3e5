import { h, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { above0 } from '../card/orderFacts'
import JuheConsent from './JuheConsent.vue'
import LocationReminder from './LocationReminder.vue'
import { useJuheConsent } from '@/components/logistic/useJuheConsent'
import { useMap } from '@/composables/map/useMap'
import { pageInput } from '@/composables/pageInput'
import { gotoAppPermissionSetting } from '@/composables/usePermission'
import { AGREE_JUHE_PROTOCOL } from '@/lib/const/agreement'
import { isDoneManually } from '@/lib/const/order'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { $confirmNew, $createDialog } from '@/utils/dialog'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import { $loading, $toast } from '@/utils/toast'
import { submitChange } from '@/components/order/changeOrder'

/** Asks for permission to read the phone's position. After that the user has to finish the delivery again. */
async function openPosition() {
  await openSheet<void>((sheet) => ({
    component: () => import('./LocationPermission.vue'),
    events: { open: () => sheet.answer(), close: () => sheet.close() },
    showHeader: false,
    zIndex: level.sheet,
  }))
  await gotoAppPermissionSetting()
}

/** Tells that the phone's position will be sent. Resolves with whether this should never be shown again. */
async function remindOfPosition() {
  const isSilent = ref(false)
  await $confirmNew({
    body: () =>
      h(LocationReminder, { checked: isSilent.value, onCheck: (checked) => (isSilent.value = checked) }),
    confirmBtnText: '确认完成',
    cancelBtnText: '暂不完成',
  })
  return isSilent.value
}

/** A courier company as the dispatch views list it. */
interface Provider {
  tag: string
  name: string
  type?: number | string
  id?: number | string
}

/** Finishes deliveries by hand, and activates courier companies that the shop can't use yet. */
export function useOrderFinish() {
  const router = useRouter()
  const { isComplyAgreement, hasAgreed, openJuheAgreement } = useJuheConsent()
  const { loadMapJs } = useMap()

  /** The phone's position, after the user has agreed to send it; undefined if it is unknown. */
  async function getLocation() {
    const isSilent = await remindOfPosition()
    if (isSilent) service.setMerchantInfo({ ...service.getMerchantInfo(), donePopupRemind: true })
    const isHere = onThisView()
    $loading.open()
    try {
      const { getCurrentPosition } = await loadMapJs()
      const { isDefault, longitude, latitude } = await getCurrentPosition()
      if (!isDefault) return { longitude, latitude, is_location_tip: isSilent }
      if (isHere()) void openPosition()
      else $toast('位置权限未开启，订单配送未完成')
    } catch {
      $toast('网络开小差')
    } finally {
      $loading.close()
    }
  }

  /**
   * Finishes a delivery by hand. Sends the phone's position if the order asks for it, but no longer after the user
   * has switched the reminder about that off.
   */
  async function doneOrder({
    id,
    delivery,
    is_location_tip,
  }: Pick<Order, 'id' | 'delivery' | 'is_location_tip'>) {
    const isReported =
      above0(is_location_tip) && isDoneManually({ delivery }) && !service.getMerchantInfo().donePopupRemind
    if (!isReported) await $confirmNew({ title: '确认完成当前订单配送吗？', titleAlign: 'center' })
    const position = isReported ? await getLocation() : {}
    if (!position) return

    const { baseUrl, orderId: order_id } = orderRoot(id)
    const fields = { id: delivery?.id ?? 0, order_id, ...position }
    await submitChange(id, () => $api.call(`${baseUrl}/delivery/finish/`, fields))
    $toast('订单配送已完成')
  }

  /** Activates a courier company through the service's account there, and writes the new state into `provider`. */
  function openJuhe(provider: Provider, shopId: number | string) {
    const dialog = $createDialog({
      type: 'confirm',
      title: '开通聚合送',
      body: () =>
        h(JuheConsent, {
          name: provider.name,
          checked: isComplyAgreement.value,
          onCheck: (checked) => (isComplyAgreement.value = checked),
          onOpen: openJuheAgreement,
        }),
      confirmBtn: { text: '确认开通' },
      cancelBtn: { text: '暂不开通' },
      onConfirm() {
        if (hasAgreed()) void activate(provider, shopId)
        else dialog.show()
      },
    }).show()
  }

  const hasMoney = () =>
    $api.call<{ balance?: string | number }>('/service/juhe/', {}, 'get').then(
      ({ data }) => Number(data?.balance) > 0,
      () => false,
    )

  async function activate(provider: Provider, shop_id: number | string) {
    const { tag, name } = provider
    const fields = { channel: tag, shop_id, agree_juhe_protocol: AGREE_JUHE_PROTOCOL }
    const isHere = onThisView()
    try {
      const { data } = await $api.call<{ logistic_id?: number | string }>('/logistic/juhe/', fields)
      Object.assign(provider, { type: 1, id: data?.logistic_id ?? '' })
    } catch (error) {
      return showFailure(error)
    }
    // All companies that the service pays share one wallet, so it may have been filled for another one.
    if ((await hasMoney()) || !isHere()) return $toast(`${name}聚合送开通成功`)
    const question = {
      title: '聚合配送余额不足',
      message: `您的 [${escapeText(name)}] 使用的是聚合送模式，账号余额不足，请前往聚合送钱包去充值！`,
      confirmBtnText: '去充值',
    }
    await $confirmNew(question)
    await router.push(pageInput('walletJuhe', { logistic_tag: tag }))
  }

  return { doneOrder, openJuhe }
}
