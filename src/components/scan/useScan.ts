import type { CodeFormat } from '@/platform'
import { checkCamera } from '@/utils/device'
import { openSheet } from '@/utils/popup'

export interface ScanOptions {
  title?: string
  /** What to hold in front of the camera. */
  tips?: string
  /** The tips' distance from the bottom, as a share of the screen's height. */
  tipsAt?: number
  formats?: CodeFormat[]
  /** Text of a button for those who have no code to scan: then the scan rejects with "manual". */
  manual?: string
}

export interface ScannedCode {
  code: string
  format: CodeFormat
}

/** Reads one code with the camera: `const { code } = await startScan({ tips: '对准小票上的条形码' })`. */
export function useScan() {
  /** Rejects with "close" when the user leaves the scanner, with "cancel" when they have barred the camera and were told. */
  async function startScan(options: ScanOptions = {}) {
    let isAllowed = false
    await checkCamera(() => (isAllowed = true))
    if (!isAllowed) throw 'cancel'
    return openSheet<ScannedCode>((sheet) => ({
      component: () => import('./Scan.vue'),
      options: { ...options },
      events: {
        marked: (code: string, format: CodeFormat) => sheet.answer({ code, format }),
        manual: () => sheet.close('manual'),
        close: () => sheet.close(),
      },
      position: 'right',
      showHeader: false,
      background: '#000',
    }))
  }

  return { startScan }
}
