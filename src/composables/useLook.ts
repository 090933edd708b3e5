import { askYesNo } from '@/utils/dialog'
import { usePageEnd } from './useBack'

/**
 * The `look` of `sendOrWarn` for a form that waits behind the list in which the user looks. Who comes back is asked
 * whether it was there: then `leave` forgets and leaves the form, which would be sent a second time otherwise.
 */
export function useLook(open: () => Promise<unknown>, leave: () => unknown) {
  const askFound = usePageEnd(async () => {
    const answers = { confirmBtnText: '已找到', cancelBtnText: '没找到' }
    if (await askYesNo({ title: '刚才提交的内容找到了吗？', ...answers })) leave()
  })
  return async () => {
    await open()
    askFound()
  }
}
