import type { Component } from 'vue'
import { level } from '@/styles/tokens'
import { Popup, type PopupObject } from '@/utils/popup'

export interface PreviewOptions {
  imgs: string[]
  initialIndex?: number
  /** After the last picture comes the first. */
  loop?: boolean
  zIndex?: number
  onChange?: (index: number) => void
  /**
   * Drawn over the pictures with the `index` on show; may emit `close`. Only its buttons take taps. A function
   * that answers vnodes can bring the caller's state along.
   */
  cover?: Component
}

/** Pictures over the whole screen: `$createImagePreview({ imgs }).show()`. A tap closes them. */
export function $createImagePreview({ zIndex = level.dialog, onChange, ...options }: PreviewOptions) {
  let popup: PopupObject | undefined
  const preview = {
    show() {
      preview.hide()
      popup = Popup.new({
        component: () => import('@/components/kit/ImagePreview.vue'),
        options,
        events: { change: (index: number) => onChange?.(index), close: () => preview.hide() },
        radius: '0',
        zIndex,
      })
      popup.show()
      return preview
    },
    hide: () => popup?.destroy(),
  }
  return preview
}
