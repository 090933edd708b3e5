import { computed, ref, shallowRef, type Ref } from 'vue'
import { $api } from '@/api'
import QvrTextarea from '@/components/kit/QvrTextarea.vue'
import { canReply, publish, withReply } from '@/components/reviews/replies'
import { useFresh } from '@/composables/useFresh'
import { sendButtons } from '@/composables/sendButtons'
import type { Review } from '@/types/reviews'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

interface Source {
  list: { rows: Ref<Review[]>; setRows(rows: Review[]): void; renew(): unknown }
  /** Where the reviews on show are answered. */
  root(): string
}

/** One answer to many reviews. Nobody can take it back, so only what is on show can be ticked. */
export function useBatchReply({ list, root }: Source) {
  const { rows } = list
  const isBatch = ref(false)
  /** In the order of the taps. A review that was read again, or answered, is another row. */
  const picked = shallowRef<Review[]>([])
  const open = computed(() => rows.value.filter(({ is_reply }) => is_reply === '2'))
  const ticked = computed(() => {
    const known = new Set(open.value)
    return picked.value.filter((row) => known.has(row))
  })
  const isAll = computed(() => !!open.value.length && ticked.value.length === open.value.length)

  // What is ticked stays so.
  useFresh(() => (ticked.value.length ? list.setRows(rows.value.map(withReply)) : list.renew()))

  function toggle(row: Review) {
    const isTicked = ticked.value.includes(row)
    picked.value = isTicked ? ticked.value.filter((each) => each !== row) : [...ticked.value, row]
  }

  function toggleAll() {
    picked.value = isAll.value ? [] : [...new Set([...ticked.value, ...open.value])]
  }

  function cancel() {
    picked.value = []
    isBatch.value = false
  }

  async function send(reviews: Review[], content: string) {
    const ids = reviews.map(({ id }) => id).join()
    const ask = () => $api.call(`${root()}/submitMulti/`, { ids, content })
    const { message } = await publish(reviews, ask).catch(() => ({ message: '部分评价回复失败' }))
    // Some may be answered by now, also after a failure: the list is read again.
    picked.value = []
    if (message) $toast(message)
  }

  async function reply() {
    // The list may be read again while the text is being written.
    const reviews = ticked.value
    if (!canReply(reviews)) return
    isBatch.value = false
    await openSheet<void>((sheet) => {
      let text = ''
      async function submit() {
        if (!text) throw { message: '请输入回复内容' }
        await send(reviews, text)
      }
      const { buttons, beforeClose } = sendButtons(sheet, submit, '批量回复')
      return {
        // What is half written waits with the page.
        id: 'page-popup',
        title: '批量回复评论',
        component: QvrTextarea,
        options: {
          placeholder: '你的回复会被公开展示，提交后通过平台审核才被展示给用户，提交后不可修改，请注意措辞',
          maxLength: 0,
          autofocus: true,
          buttons,
        },
        events: { changed: (typed: string) => void (text = typed) },
        showFooter: true,
        beforeClose,
      }
    })
  }

  return { isBatch, ticked, isAll, toggle, toggleAll, cancel, reply }
}
