import { shallowRef } from 'vue'
import { showFailure } from '@/api'
import type { PopupButton, Sheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'
import { followed } from './listChanges'
import { holdOnce } from './useBack'

/**
 * Sends the answer of a sheet before the sheet closes. A failure is toasted and the user can try again, unless `send`
 * rejects with "close". Pass `beforeClose` to the sheet, too: if the user wants to close it while the request is
 * running, it first waits for the reply. If the user tries to close it again, it closes at once, in case no reply
 * comes. With `readsOwn`, `send` itself loads the lists again after a success.
 */
export function sendFrom<T, Given extends unknown[]>(
  sheet: Sheet<T>,
  send: (...given: Given) => Promise<T>,
  readsOwn = false,
) {
  const sending = shallowRef<Promise<void>>()
  const holds = holdOnce(sending)
  const beforeClose = async () => (holds() ? sending.value : undefined)

  async function run(...given: Given) {
    try {
      sheet.answer(await followed(() => underMask(() => send(...given)), readsOwn))
    } catch (error) {
      if (error === 'close') sheet.close()
      else showFailure(error)
    }
    sending.value = undefined
  }

  return { confirm: (...given: Given) => void (sending.value ??= run(...given)), beforeClose }
}

/** Like `sendFrom`, with two buttons for the sheet's footer: one sends, the other closes the sheet. */
export function sendButtons<T>(sheet: Sheet<T>, send: () => Promise<T>, text = '确认') {
  const { confirm, beforeClose } = sendFrom(sheet, send)
  const cancel: PopupButton = { text: '取消', cb: () => void beforeClose().then(() => sheet.close('cancel')) }
  const primary: PopupButton = { text, class: 'primary', cb: confirm }
  return { buttons: [cancel, primary], beforeClose }
}
