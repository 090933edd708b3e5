import { ref } from 'vue'
import { showFailure } from '@/api'
import QvrTextarea from '@/components/kit/QvrTextarea.vue'
import { followed } from '@/composables/listChanges'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useFresh } from '@/composables/useFresh'
import { actionSheet } from '@/composables/pickers'
import { sendFrom } from '@/composables/sendButtons'
import { useImStore } from '@/store/modules/im'
import { level } from '@/styles/tokens'
import type { QuickReply } from '@/types/im'
import { $confirmNew } from '@/utils/dialog'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** The id of a reply that the service doesn't know yet. */
const NEW = 0

/**
 * The merchant's own quick replies, and what can be done with them. The list always shows what the service has stored.
 */
export function useReplies() {
  const im = useImStore()
  const replies = ref<QuickReply[]>([])
  const show = () => void (replies.value = [...im.customReplySeq])

  async function load() {
    await im.getSetting()
    show()
  }
  // The chat page has already loaded the replies.
  show()
  load().catch(showFailure)
  useFresh(() => underMask(load).catch(showFailure))

  /** Writes a new reply, or changes one. */
  const editReply = ({ id, content }: QuickReply = { id: NEW, content: '' }) =>
    openSheet<void>((sheet) => {
      let typed = content
      const { confirm, beforeClose } = sendFrom(sheet, async () => {
        if (!typed) throw { message: '请输入快捷回复内容' }
        const save = () => im.saveCustomReply({ id, content: typed })
        await (id === NEW ? sendOrWarn(save, '快捷回复') : save())
      })
      return {
        // Ties the sheet to this page: unfinished text stays while the user is on another page.
        id: 'page-popup',
        title: `${id === NEW ? '添加' : '编辑'}快捷回复`,
        component: QvrTextarea,
        options: {
          value: content,
          placeholder: '请输入快捷回复内容',
          autofocus: true,
          buttons: [{ text: '保存', class: 'primary', cb: () => confirm() }],
        },
        events: { changed: (text: string) => void (typed = text) },
        showFooter: true,
        beforeClose,
        zIndex: level.drawer,
      }
    })

  async function deleteReply({ id, content }: QuickReply) {
    await $confirmNew({ title: '确认删除该快捷回复吗？', message: escapeText(content) })
    await followed(() => underMask(() => im.delCustomReply(id)))
  }

  async function openMenu(reply: QuickReply) {
    const { act } = await actionSheet({
      items: [
        { text: '编辑', act: editReply },
        { text: '删除', highlight: true, act: deleteReply },
      ],
    })
    await act(reply)
  }

  async function sortReplies(sorted: QuickReply[]) {
    await followed(() => underMask(() => im.saveCustomReplySeq(sorted.map(({ id }) => id))))
    $toast('设置成功')
  }

  return { replies, editReply, openMenu, sortReplies }
}
