import { useDeliveryStore } from '@/store/modules/delivery'
import type { Courier, CourierGuide } from '@/types/courier'
import type { Failure } from '@/types/reply'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, waitingToast } from '@/utils/toast'
import { useLink } from '@/composables/useLink'
import { useScan, type ScanOptions } from '@/components/scan/useScan'
import { courierCode, scannedCourier } from './courierCode'

type Id = number | string

/** The parts of a dispatch entry that decide how its courier is appointed. */
interface Provider {
  tag?: string
  /** Above 0: a courier's code can be scanned. */
  is_scan_appoint?: Id
}

interface CourierList {
  title?: string
  logistic?: Provider
  /** The courier who is selected at first. */
  courier?: Partial<Courier>
  couriers?: Courier[]
}

interface CourierForm {
  title?: string
  courier?: Partial<Courier>
  /** The dispatch context: its shop's frequent riders are offered. */
  extraData?: { shop_id?: Id }
  tips?: CourierGuide
}

const noCourier: Courier = { id: 0, name: '', phone: '' }
const incomplete = { message: '请求参数错误' } satisfies Failure

/** Lets the user name a courier for one dispatch: from a list, by scanning the courier's code, or in a form. */
export function useCourierPickers() {
  const { startScan } = useScan()
  const { openLink } = useLink()

  const openRiderGuide = ({ url }: CourierGuide) => openLink(url)

  /** Scans one code and gives its text. */
  const scanCode = async ({ title = '扫描二维码', tips = '对准二维码/条形码进行扫描' }: ScanOptions = {}) =>
    (await startScan({ title, tips })).code

  /** The courier whose code was scanned. For an invalid code, a toast says so and nothing is returned. */
  function parseQrCode(tag = '', text = '') {
    const code = courierCode(tag, text)
    if (code) return scannedCourier(code)
    $toast('无效码')
  }

  async function scanCourier(tag: string) {
    const courier = parseQrCode(tag, await scanCode())
    if (!courier) throw 'close'
    return courier
  }

  /** Lets the user choose one of `couriers`. With `id` 0 the answer is: none of them. */
  async function openAppointSelector({
    title = '指派骑手',
    logistic = {},
    courier = {},
    couriers = [],
  }: CourierList): Promise<Courier> {
    const canScan = Number(logistic.is_scan_appoint) > 0
    const choice = await openSheet<Courier | 'scan'>((sheet) => {
      let chosen = { ...noCourier, ...courier }
      const left = canScan
        ? { text: '扫码派单', cb: () => sheet.answer('scan') }
        : { text: '取消', cb: () => sheet.close('cancel') }
      return {
        title,
        component: () => import('./AppointSelector.vue'),
        options: {
          courier,
          couriers,
          buttons: [left, { text: '确认', class: 'primary', cb: () => sheet.answer(chosen) }],
        },
        events: { selected: (row: Partial<Courier>) => void (chosen = { ...noCourier, ...row }) },
        showFooter: true,
      }
    })
    return choice === 'scan' ? scanCourier(logistic.tag ?? '') : choice
  }

  /** Like `openAppointSelector`, for couriers found by a scanned code. The answer also holds their `logistic_tag`. */
  async function openAppointCourierSelector({
    title = '追加配送员',
    logisticTag = '',
    ...list
  }: Omit<CourierList, 'logistic'> & { logisticTag?: string }) {
    return { ...(await openAppointSelector({ title, ...list })), logistic_tag: logisticTag }
  }

  async function appointDaDaSelector({
    logistic,
    shopId,
    appoint: courier,
  }: {
    logistic?: Provider
    shopId?: Id
    appoint?: Partial<Courier>
  }) {
    if (!logistic?.tag || !shopId) throw incomplete
    const waiting = waitingToast('加载中...')
    const asked = useDeliveryStore().appointShop({ tag: logistic.tag, shop_id: shopId })
    const couriers = await whileHere(asked.finally(waiting.hide))
    if (!couriers.length && Number(logistic.is_scan_appoint) > 0) return scanCourier(logistic.tag)
    return openAppointSelector({ logistic, courier, couriers })
  }

  async function appointUuptSelector({ logisticTag, shopId }: { logisticTag?: string; shopId?: Id }) {
    if (!logisticTag || !shopId) throw incomplete
    return scanCourier(logisticTag)
  }

  /** Asks for name and phone of a courier from outside the courier companies. */
  const openAppointForm = ({
    title = '填写骑手信息',
    courier = {},
    extraData = {},
    tips = {},
  }: CourierForm) =>
    openSheet<Courier>((sheet) => {
      let typed = { ...noCourier, ...courier }
      return {
        title,
        component: () => import('./AppointForm.vue'),
        options: {
          courier,
          extraData,
          tips,
          buttons: [
            { text: '取消', cb: () => sheet.close('cancel') },
            { text: '确认', class: 'primary', cb: () => sheet.answer(typed) },
          ],
        },
        events: { changed: (record: Courier) => void (typed = record), openGuide: openRiderGuide },
        showFooter: true,
      }
    })

  return {
    openRiderGuide,
    scanCode,
    parseQrCode,
    openAppointSelector,
    openAppointCourierSelector,
    appointDaDaSelector,
    appointUuptSelector,
    /** Couriers of 顺丰 are appointed as those of UU跑腿 are: their code is scanned. */
    appointShunfengSelector: appointUuptSelector,
    openAppointForm,
  }
}
