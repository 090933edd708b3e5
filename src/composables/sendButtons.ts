import { showFailure } from '@/api'
import type { PopupButton, Sheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'

/**
 * Buttons for a sheet whose answer is sent before it closes: a failure is shown, and can be tried again, unless `send`
 * rejects with "close". What is on its way counts, also when the user wants to leave: give `beforeClose` to the sheet too.
 */
export function sendButtons<T>(sheet: Sheet<T>, send: () => Promise<T>, text = '确认') {
  let sending: Promise<void> | undefined
  const beforeClose = async () => sending

  async function confirm() {
    try {
      sheet.answer(await underMask(send))
    } catch (error) {
      if (error === 'close') sheet.close()
      else showFailure(error)
    }
    sending = undefined
  }

  const cancel: PopupButton = { text: '取消', cb: () => void beforeClose().then(() => sheet.close('cancel')) }
  const primary: PopupButton = { text, class: 'primary', cb: () => void (sending ??= confirm()) }
  return { buttons: [cancel, primary], beforeClose }
}
