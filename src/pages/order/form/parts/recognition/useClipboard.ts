import { h, onActivated, onDeactivated, onScopeDispose, ref, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { platform } from '@/platform'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import { askEither } from '@/utils/dialog'
import { hasLayers } from '@/utils/layers'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { CHECK, fillGaps, isSomebodyElse, type Receiver } from './receiver'
import ReceiverCard from './ReceiverCard.vue'
import type { useRecognition } from './useRecognition'

/** The text in the clipboard, without spaces and line breaks; '' if there is none. */
export const copiedText = async () => (await platform.system.paste()).replace(/\s/g, '')

/** Milliseconds until the clipboard can be read after the app has come back to the front. */
const SETTLED = 1000

/** Offers a receiver copied before the form opened or while the app was in the background, each text once. */
export function useClipboard({ isRecognising, ask, take }: ReturnType<typeof useRecognition>) {
  const store = useOrderFormStore()
  const isDue = ref(false)
  const isOnShow = ref(true)
  let timer: ReturnType<typeof setTimeout> | undefined

  function checkSoon() {
    clearTimeout(timer)
    timer = setTimeout(() => (isDue.value = true), SETTLED)
  }

  async function offer(receiver: Receiver) {
    const isWanted = await askEither({
      title: '收货人信息',
      body: () => h(ReceiverCard, { receiver }),
      cancelBtn: { text: '不使用' },
      confirmBtn: { text: '使用' },
      showClose: false,
      maskClosable: true,
      zIndex: level.dialog,
    })
    if (isWanted) await take(receiver)
  }

  async function check() {
    const text = await copiedText()
    if (!text || text === service.getPastePopup().text) return
    service.setPastePopup({ text })
    // The user hasn't asked for this, so a failure isn't shown.
    const receiver = await ask(text).catch(() => {})
    if (!receiver) return
    // The user goes on with a former customer's order. The copied text belongs to the next one, and is offered there.
    if (store.kept && isSomebodyElse(store.getForm, receiver)) return service.setPastePopup({ text: '' })
    if (receiver.phone && receiver.name && receiver.address) return offer(receiver)
    const filled = fillGaps(store.getForm, receiver)
    // The copied text may belong to an earlier customer.
    if (filled.some((field) => field === 'phone' || field === 'address')) $toast(CHECK)
  }

  checkSoon()
  useBusEvent('appResume', checkSoon)
  onActivated(() => (isOnShow.value = true))
  onDeactivated(() => (isOnShow.value = false))
  onScopeDispose(() => clearTimeout(timer))

  // Waits while the user has a picker or another page open, lets another text be recognised, or comes back to an order
  // that is still being saved: the text may belong to the next one.
  watch(
    () => isDue.value && isOnShow.value && !isRecognising.value && !hasLayers() && !store.saving,
    (isTime) => {
      if (!isTime) return
      isDue.value = false
      return check()
    },
  )
}
