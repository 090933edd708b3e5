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
  /** Path of the back end that has the reviews on show. */
  root(): string
}

/** Sends one reply to many reviews. Replies can't be taken back, so only reviews on show can be ticked. */
export function useBatchReply({ list, root }: Source) {
  const { rows } = list
  const isBatch = ref(false)
  /** The ticked rows, in the order of the taps. A review that was loaded again or answered is a new, unticked row. */
  const picked = shallowRef<Review[]>([])
  const open = computed(() => rows.value.filter(({ is_reply }) => is_reply === '2'))
  const ticked = computed(() => {
    const known = new Set(open.value)
    return picked.value.filter((row) => known.has(row))
  })
  const isAll = computed(() => !!open.value.length && ticked.value.length === open.value.length)

  // Loading the list again would remove the ticks: while there are any, only new replies are filled in.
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
    // Even after a failure some reviews may be answered. Without ticks `useFresh` above loads the whole list again.
    picked.value = []
    if (message) $toast(message)
  }

  async function reply() {
    // Stored now, because the list may load again while the user writes.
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
        // Ties the sheet to this page: unfinished text stays while the user is on another page.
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
