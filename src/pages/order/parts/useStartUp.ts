import { computed, ref, shallowRef, watch } from 'vue'
import { loadRouteLocation, useRoute, useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { report } from '@/api/report'
import { loadDispatch } from '@/components/delivery/dispatch/useDispatchEntry'
import type { AdvertInfo } from '@/components/kit/Advert.vue'
import type { Notice } from '@/components/kit/NoticeDialog.vue'
import { useMap } from '@/composables/map/useMap'
import { useBusEvent } from '@/composables/useBusEvent'
import { checkNotifications } from '@/components/setting/useNotifyPrompt'
import { checkPrivacy } from '@/components/login/usePrivacy'
import { useServiceDialogs } from '@/components/message/useServiceDialogs'
import { useStatistic } from '@/composables/useStatistic'
import { useUpdate } from '@/components/update/useUpdate'
import { useAppStore } from '@/store/modules/app'
import { useInitStore } from '@/store/modules/init'
import { useSettingStore } from '@/store/modules/setting'
import type { AppIndex } from '@/types/app'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { $toast, toast } from '@/utils/toast'

/** What a merchant still has to set up, in the order in which it is asked for. */
const steps = [
  ['shop', '门店信息还未完善，请继续添加门店', 'registerShop'],
  ['channel', '平台信息还未完善，请继续操作绑定', 'channel'],
  ['logistic', '配送信息还未完善，请继续操作绑定', 'logistic'],
] as const

const missingStep = ({ check_merchant_status: status = {} }: AppIndex) =>
  steps.find(([name]) => Object.hasOwn(status, name) && !(Number(status[name]) > 0))

/** What the home page does for a signed-in user once the first orders are there. */
export function useStartUp() {
  const router = useRouter()
  const route = useRoute()
  const app = useAppStore()
  const { offerUpdate } = useUpdate()
  const { advert, notifyDialogNew, agreementDialog } = useServiceDialogs()

  async function initAppIndex() {
    // If a set-up step was missing before, the user may have done it in the meantime.
    const index = await app.appIndex({ reset: !!missingStep(app.getAppIndex) })
    app.setMessage(index.message)
    advert(index.pop as AdvertInfo)
    const policy = checkUpdate(index)
    notifyDialogNew(index.notify_dialog as Notice)
    askAgreements(index)
    await policy
  }

  const askAgreements = ({ protocols }: AppIndex) => protocols?.forEach(agreementDialog)

  function checkUpdate(index: AppIndex) {
    const { version = {} } = index
    const { is_eleme = 0, shop_num = 0 } = version.merchant ?? {}
    service.setMerchantInfo({ ...service.getMerchantInfo(), is_eleme, shop_num })
    useSettingStore().checkSettingUpdate(version.setting_date)
    if (offerUpdate(version)) return
    reminder.value = missingStep(index)
    return checkPrivacy(version.privacy_date)
  }

  const remind = ([name, text, page]: (typeof steps)[number]) =>
    $toast.fixed(text, () => {
      $toast.close()
      if (name === 'shop') void router.replace({ name: page })
      else void router.push({ name: page })
    })

  /** The reminder to finish the set-up: shown over the list, not over an order opened from elsewhere. */
  const reminder = shallowRef<(typeof steps)[number]>()
  watch(
    () => (route.name === 'orderIndex' ? reminder.value : undefined),
    (step, former) => {
      if (step) remind(step)
      else if (former) {
        reminder.value = undefined
        if (toast.value?.text === former[1]) $toast.close()
      }
    },
    // Runs at once: in the next update the order list may be closed, and this watcher with it.
    { flush: 'sync' },
  )

  // There is a new agreement, which the service lists in the app index.
  useBusEvent(
    'protocol',
    () => void app.appIndex({ _q: ['version'], reset: true }).then(askAgreements, showFailure),
  )

  void report.version()
  /** The guide waits while a question or another page covers the order list. */
  const isAsking = ref(true)
  const questions = [initAppIndex().catch(showFailure), checkNotifications('index_order')]
  void Promise.allSettled(questions).then(() => (isAsking.value = false))
  const isGuideHidden = computed(
    () => isAsking.value || popups.length + dialogs.length > 0 || route.name !== 'orderIndex',
  )
  // Loaded early: finishing a delivery reads the phone's position with the map's code, and would wait for it.
  useMap()
    .loadMapJs()
    .catch(() => {})
  // Also load the code for dispatch, for an order's page and for the other tabs before it is needed.
  const load = (path: string) => loadRouteLocation(router.resolve(path))
  const isPopup = Number(useSettingStore().getSettingConfig.delivery_display_mode) === 1
  const dispatch = isPopup
    ? Promise.all([loadDispatch(), import('@/components/hosts/PopupHost.vue')])
    : load('/order/delivery')
  void Promise.allSettled([dispatch, load('/order/detail')])
    .then(() => Promise.all(['/report', '/my'].map(load)))
    .catch(() => {})
  if (Number(useInitStore().getOrderTransfer.transfer_open) > 0) {
    const custom = { qy_exposure_source: '订单首页' }
    void useStatistic('OrderIndex').moduleView({ module: 'OrderTransferShow', custom })
  }

  return { isGuideHidden }
}
