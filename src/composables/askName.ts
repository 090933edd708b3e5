import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { sendFrom } from './sendButtons'

export interface NameQuestion {
  title: string
  name?: string
  /** The most characters that can be typed; by default any number. */
  longest?: number
  /** Text of the confirm button. */
  confirmText?: string
  /** Returns what is wrong with a name, if anything. The sheet toasts it. */
  faultOf: (name: string) => string | undefined
  /** A further question before saving. If it rejects, nothing is saved. */
  agree?: () => Promise<void>
  save: (name: string) => Promise<void>
}

/** Asks for a category's name. The sheet stays until the name is saved, so that a refused name can be corrected. */
export const askName = ({
  title,
  name = '',
  longest,
  confirmText = '保存',
  faultOf,
  agree,
  save,
}: NameQuestion) =>
  openSheet<void>((sheet) => {
    let typed = name
    const { confirm, beforeClose } = sendFrom(sheet, () => save(typed))
    async function check() {
      const fault = faultOf(typed)
      if (fault) return $toast(fault)
      await agree?.()
      confirm()
    }
    return {
      // While another page is open, the half-typed name waits with its own page.
      id: 'page-popup',
      title,
      titleCenter: true,
      component: () => import('@/components/kit/NameInput.vue'),
      options: {
        name,
        longest,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: confirmText, class: 'primary', cb: check },
        ],
      },
      events: { watch: (text: string) => void (typed = text) },
      showFooter: true,
      beforeClose,
      zIndex: level.drawer,
    }
  })
