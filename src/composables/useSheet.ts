import { onBeforeUnmount, watch } from 'vue'
import { useRouter } from 'vue-router'
import { platform } from '@/platform'
import { level } from '@/styles/tokens'
import { Popup, popups, type PopupObject, type PopupOptions } from '@/utils/popup'

/** How a sheet was left without an answer: by its button "取消", by one that leads elsewhere, or otherwise. */
export type LeftBy = 'cancel' | 'manual' | 'close'

export interface Sheet<Answer> {
  /** Answers and closes. */
  answer(value: Answer): void
  /** Answers and stays; only `close` ends it then. */
  hand(value: Answer): void
  close(by?: LeftBy): void
  /** What the content exposes. */
  content<Content>(): Content | null
}

/**
 * Sheets that ask for one thing: `await openSheet<number>((sheet) => ({ component, events: { chosen: sheet.answer } }))`.
 * Left without an answer, by whatever way, a sheet rejects with how; nobody needs to be told. It takes the phone's
 * back key for itself and doesn't outlive its page.
 */
export function useSheet() {
  const router = useRouter()

  return <Answer>(describe: (sheet: Sheet<Answer>) => PopupOptions) =>
    new Promise<Answer>((resolve, reject) => {
      const sheet: Sheet<Answer> = {
        answer(value) {
          resolve(value)
          sheet.close()
        },
        hand: resolve,
        close(by = 'close') {
          offBack()
          offRoute()
          popup.destroy()
          options.onClosed?.()
          reject(by)
        },
        content: <Content>() => popup.content as Content | null,
      }
      const options = describe(sheet)
      const popup: PopupObject = Popup.new({
        position: 'bottom',
        showHeader: true,
        showClose: true,
        closeOnClickOverlay: true,
        zIndex: level.dialog,
        ...options,
        closeOnBack: false,
        onClosed: () => sheet.close(),
      })
      const offBack = platform.runtime.onBack(() => {
        // A plain popup that opened above hears of the key only after this sheet.
        const above = popups.slice(popups.findIndex((each) => each === popup) + 1)
        const top = above.findLast(({ isShown, options }) => isShown && options.closeOnBack !== false)
        if (top) top.closed()
        else sheet.close()
        return true
      })
      const offRoute = router.afterEach((to, from, failure) => {
        if (!failure && to.path !== from.path) sheet.close()
      })
      popup.show()
    })
}

/**
 * A sheet that stands as long as `isShown` says. `closed` runs when it is left; the function given back closes it and
 * tells whether it was open.
 */
export function useShownSheet(
  isShown: () => boolean | undefined,
  describe: () => PopupOptions,
  closed: () => void,
) {
  const openSheet = useSheet()
  let sheet: Sheet<void> | undefined

  function open() {
    openSheet<void>((opened) => {
      sheet = opened
      return describe()
    }).catch(closed)
  }

  function hide() {
    const shown = sheet
    sheet = undefined
    shown?.close()
    return !!shown
  }

  watch(isShown, (now) => (now ? open() : hide()), { immediate: true })
  onBeforeUnmount(hide)
  return hide
}
