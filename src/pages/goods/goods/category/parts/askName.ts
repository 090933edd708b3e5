import { sendFrom } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

interface NameQuestion {
  title: string
  name?: string
  /** Asked once more before it is saved. */
  agree?: () => Promise<void>
  save: (name: string) => Promise<void>
}

const SHORTEST = 2

/** Names a category. The sheet stays until the name is saved: a refused one can be mended. */
export const askName = ({ title, name = '', agree = async () => {}, save }: NameQuestion) =>
  openSheet<void>((sheet) => {
    let typed = name
    const { confirm, beforeClose } = sendFrom(sheet, () => save(typed))
    async function check() {
      if (typed.length < SHORTEST) return $toast(`至少输入${SHORTEST}个字符`)
      await agree()
      confirm()
    }
    return {
      // What is half typed waits with its page behind another.
      id: 'page-popup',
      title,
      titleCenter: true,
      component: () => import('./NewCategory.vue'),
      options: {
        name,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '保存', class: 'primary', cb: check },
        ],
      },
      events: { watch: (text: string) => void (typed = text) },
      showFooter: true,
      beforeClose,
      zIndex: level.drawer,
    }
  })
