import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { useScan, type ScanOptions } from '@/components/scan/useScan'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import { judgeBrand, usePermission } from '@/composables/usePermission'
import { useStatistic } from '@/composables/useStatistic'
import { usePrinterStore } from '@/store/modules/printer'
import { level } from '@/styles/tokens'
import type { PrinterBrand } from '@/types/printer'
import { askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { Popup, type PopupOptions } from '@/utils/popup'
import { underMask } from '@/utils/toast'

/** The page with the form for a new device. */
interface DeviceForm {
  page: 'printerDetail' | 'labelDetail' | 'printerCloudForm'
  /** Further input for the form. The statistics count taps in the form under the page `parentName`. */
  given?: { parentName?: string; refer?: string; type?: string }
  /** Tells the user what to scan; by default the text names the brand. */
  scanTips?: string
}

/** Adds a printer or cloud box: explains the brand, scans the device's code and opens its form. */
export function useNewDevice({ page, given = {}, scanTips }: DeviceForm) {
  const router = useRouter()
  const printer = usePrinterStore()
  const { startScan } = useScan()
  const { openLink } = useLink()
  const { premissionCheck } = usePermission()
  const { moduleClick } = useStatistic(given.parentName ?? '')
  const report = (module: string) => void (given.parentName && moduleClick({ module }))

  const openForm = (device: object) => router.push(pageInput(page, { ...given, ...device }))

  /** Reads the code on a device, which holds its number and key. `platform` is its brand, or "box". */
  async function scanDevice(platform: string, scan: ScanOptions) {
    const { code } = await startScan({ title: '扫码添加', tipsAt: 0.3, formats: ['qr', 'code128'], ...scan })
    const numbers = await whileHere(underMask(() => printer.parseCode(platform, code)))
    return { machine_code: numbers?.machine_code, machine_sign: numbers?.machine_sign }
  }

  const addBox = async () => openForm(await scanDevice('box', { tips: '扫描云盒标签上的二维码' }))

  /** Tells how a brand's printers are added. Rejects unless the user goes on to add one. */
  async function explain({ tip = {}, guide, is_scan }: PrinterBrand) {
    report('PrintItem')
    const isAdding = await askEither({
      type: guide ? 'confirm' : 'alert',
      title: tip.title,
      content: tip.content,
      confirmBtn: { text: Number(is_scan) > 0 ? '开始扫码' : '添加' },
      cancelBtn: { text: '查看教程' },
      maskClosable: true,
    })
    if (isAdding) return
    report('PrintOpenGuide')
    openLink(guide, { title: '查看教程', hideClose: true })
    throw 'cancel'
  }

  /**
   * Opens the form for a printer of this brand. If the printer carries a code, the code is scanned first,
   * unless the user prefers to type. `more` are further fields for the form, such as the brand's logo.
   */
  async function addPrinter({ value: platform, name: platform_name, is_scan }: PrinterBrand, more = {}) {
    let numbers = {}
    if (Number(is_scan) > 0) {
      report('PrintScanAdd')
      if (judgeBrand() === 'huawei') void premissionCheck('CAMERA')
      const side = platform === 'xpyun' ? '侧边或' : ''
      const tips = scanTips ?? `对准${platform_name}${side}底部标签的二维码`
      const scan = { tips, manual: '手动添加打印' }
      numbers = await scanDevice(platform, scan).catch((how) => {
        if (how !== 'manual') throw how
        return {}
      })
    }
    await openForm({ platform, platform_name, ...more, ...numbers })
  }

  /** Shows the brands. The list stays open if the user only reads about one, or may not use the camera. */
  function openBrands(component: PopupOptions['component']) {
    const brands = Popup.new({
      component,
      events: {
        async selected(brand: PrinterBrand) {
          await explain(brand)
          try {
            await addPrinter(brand)
          } catch (how) {
            if (how === 'cancel') return
            showFailure(how)
          }
          brands.destroy()
        },
        jumpBuy(url?: string) {
          openLink(url)
          brands.destroy()
        },
        closed: () => brands.destroy(),
      },
      position: 'right',
      zIndex: level.sheet,
    })
    brands.show()
  }

  return { explain, addPrinter, openBrands, addBox }
}
