import { shallowRef } from 'vue'
import { showFailure } from '@/api'
import type { PopupButton, Sheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'
import { followed } from './listChanges'
import { holdOnce } from './useBack'

/**
 * What a sheet asks for is sent before it closes: a failure is shown, and can be tried again, unless `send` rejects with
 * "close". What is on its way counts, also when the user wants to leave: give `beforeClose` to the sheet too. Nobody has
 * to wait for an answer that never comes: a second step back leaves at once. With `readsOwn` a `send` that succeeds has
 * the lists read again itself.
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

/** The same by a button of the sheet's own, beside one that leaves. */
export function sendButtons<T>(sheet: Sheet<T>, send: () => Promise<T>, text = '确认') {
  const { confirm, beforeClose } = sendFrom(sheet, send)
  const cancel: PopupButton = { text: '取消', cb: () => void beforeClose().then(() => sheet.close('cancel')) }
  const primary: PopupButton = { text, class: 'primary', cb: confirm }
  return { buttons: [cancel, primary], beforeClose }
}
