import type { CodeFormat } from '@/platform'
import { checkCamera } from '@/utils/device'
import { openSheet } from '@/utils/popup'

export interface ScanOptions {
  title?: string
  /** Tells the user what to hold in front of the camera. */
  tips?: string
  /** Distance of the tips from the bottom, as a share of the screen's height. */
  tipsAt?: number
  formats?: CodeFormat[]
  /** Text of a button for users without a code to scan. A tap on it rejects with "manual". */
  manual?: string
}

export interface ScannedCode {
  code: string
  format: CodeFormat
}

/** Reads one code with the camera: `const { code } = await startScan({ tips: '对准小票上的条形码' })`. */
export function useScan() {
  /** Rejects with "close" if the user leaves the scanner, or with "cancel" if they don't allow the camera. */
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
