import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { sendFrom } from './sendButtons'

export interface NameQuestion {
  title: string
  name?: string
  /** So many characters can be typed; by default any number. */
  longest?: number
  /** What its button says. */
  confirmText?: string
  /** What is wrong with a name. */
  faultOf: (name: string) => string | undefined
  /** Asked once more before it is saved. */
  agree?: () => Promise<void>
  save: (name: string) => Promise<void>
}

/** Names a category. The sheet stays until the name is saved: a refused one can be mended. */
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
      // What is half typed waits with its page behind another.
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
