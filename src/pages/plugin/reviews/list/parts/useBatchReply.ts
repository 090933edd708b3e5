import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { $api } from '@/api'
import QvrTextarea from '@/components/kit/QvrTextarea.vue'
import { canSend, keyOf, sendOnce, withReply } from '@/components/reviews/replies'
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
  /** Keys of the ticked reviews, in the order of the taps. */
  const picked = shallowRef<string[]>([])
  /** The reviews that can be ticked, by their keys. */
  const open = computed(
    () => new Map(rows.value.filter(({ is_reply }) => is_reply === '2').map((row) => [keyOf(row), row])),
  )
  const isTicked = (row: Review) => picked.value.includes(keyOf(row))
  const ticked = computed(() => picked.value.flatMap((key) => open.value.get(key) ?? []))
  const isAll = computed(() => !!open.value.size && ticked.value.length === open.value.size)
  // A review that leaves the list, or is answered, loses its tick for good.
  watch(open, (now) => (picked.value = picked.value.filter((key) => now.has(key))), { flush: 'sync' })

  useFresh(() => {
    // What was answered on its own page shows so at once, even if the list can't be read now.
    if (rows.value.length) list.setRows(rows.value.map(withReply))
    return list.renew()
  })

  function toggle(row: Review) {
    const key = keyOf(row)
    if (isTicked(row)) picked.value = picked.value.filter((each) => each !== key)
    else if (open.value.has(key)) picked.value = [...picked.value, key]
  }

  function toggleAll() {
    picked.value = isAll.value ? [] : [...new Set([...picked.value, ...open.value.keys()])]
  }

  function cancel() {
    picked.value = []
    isBatch.value = false
  }

  async function send(reviews: Review[], content: string) {
    const ids = reviews.map(({ id }) => id).join()
    const ask = () => $api.call(`${root()}/submitMulti/`, { ids, content })
    const { message } = await sendOnce(reviews, ask).catch(() => ({ message: '部分评价回复失败' }))
    // Even after a failure some reviews may be answered: `useFresh` above loads the list again.
    picked.value = []
    if (message) $toast(message)
  }

  async function reply() {
    // Stored now, because the list may load again while the user writes.
    const reviews = ticked.value
    if (!canSend(reviews)) return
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

  return { isBatch, ticked, isTicked, isAll, toggle, toggleAll, cancel, reply }
}
