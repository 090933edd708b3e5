import { h, onActivated, onDeactivated, onScopeDispose, ref, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { platform } from '@/platform'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import { askEither } from '@/utils/dialog'
import { hasLayers } from '@/utils/layers'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { CHECK, fillGaps, type Receiver } from './receiver'
import ReceiverCard from './ReceiverCard.vue'
import type { useRecognition } from './useRecognition'

/** What was copied elsewhere, in one piece: '' when there is none. */
export const copiedText = async () => (await platform.system.paste()).replace(/\s/g, '')

/** After this time the app stands again, and its clipboard can be read. */
const SETTLED = 1000

/** Offers the receiver that was copied before the form opened, or while the app was away: each text once. */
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
    // Nobody has asked for it, so a failure is nobody's concern.
    const receiver = await ask(text).catch(() => {})
    if (!receiver) return
    if (receiver.phone && receiver.name && receiver.address) return offer(receiver)
    const filled = fillGaps(store.getForm, receiver)
    // It may have been copied for a former customer.
    if (filled.some((field) => field === 'phone' || field === 'address')) $toast(CHECK)
  }

  checkSoon()
  useBusEvent('appResume', checkSoon)
  onActivated(() => (isOnShow.value = true))
  onDeactivated(() => (isOnShow.value = false))
  onScopeDispose(() => clearTimeout(timer))

  // It waits while the user is busy in a picker, on another page, or with a text of their own.
  watch(
    () => isDue.value && isOnShow.value && !isRecognising.value && !hasLayers(),
    (isTime) => {
      if (!isTime) return
      isDue.value = false
      return check()
    },
  )
}
