import type { Component } from 'vue'
import { level } from '@/styles/tokens'
import { Popup, type PopupObject } from '@/utils/popup'

export interface PreviewOptions {
  imgs: string[]
  initialIndex?: number
  /** True: the first picture follows after the last one. */
  loop?: boolean
  zIndex?: number
  onChange?: (index: number) => void
  /**
   * Drawn over the pictures, with the `index` of the current one; may emit `close`. Only its buttons take
   * taps. It can be a function that returns vnodes, to use the caller's state.
   */
  cover?: Component
}

/** Shows pictures over the whole screen: `$createImagePreview({ imgs }).show()`. A tap closes the preview. */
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
