import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { sendFrom } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import type { LogisticDetail } from '@/types/logistic'
import { dial } from '@/utils/device'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import type { LogisticHost } from '../host'
import type { Sending } from './authWays'
import LogisticAuth from './LogisticAuth.vue'
import { report } from './report'
import { useAuthPage } from './useAuthPage'

const COUNTED_AS = 'LogisticAuth'
const done: Record<Sending, string> = {
  open: '配送服务开通成功',
  check: '配送服务授权成功',
  submit: '配送信息保存成功',
}
/** The service expects all four fields, though the user can only fill in the first. */
const noFields = { field1: '', field2: '', field3: '', field4: '' }

/** Binds a courier company that can be bound in one way only, and opens its settings. */
export function useLogisticAuth(host: LogisticHost) {
  const router = useRouter()
  const { authUrl } = useAuthPage(host)

  return async function openLogisticAuth(logistic: LogisticDetail) {
    const { tag = '', name = '', url, bd_info } = logistic
    const count = (step: string) => report(COUNTED_AS, tag, step)

    async function bind(action: Sending, entries: Record<string, string>) {
      const fields = action === 'submit' ? { ...noFields, ...entries } : entries
      const request = $api.call(`/logistic/${action}/`, { tag, shop_id: host.shopId(), ...fields })
      const { data } = await request.catch((error) => {
        count(`${action}__failed`)
        throw error
      })
      // Nothing was saved. An empty record is thrown, so that the sheet stays open without a message.
      if (action === 'submit' && !data) throw {}
      count(`${action}__success`)
      $toast(done[action])
    }

    await openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom<void, [Sending, Record<string, string>]>(sheet, bind)
      return {
        title: '绑定配送',
        component: LogisticAuth,
        options: { logistic },
        events: {
          bind: confirm,
          openPage() {
            void authUrl({ tag, name }, url, COUNTED_AS)
          },
          callManager() {
            count('call_phone__success')
            dial(bd_info?.phone)
          },
          service() {
            void host.contact()
            sheet.close()
          },
          done: () => sheet.close(),
        },
        beforeClose,
        zIndex: level.sheet,
      }
    })
    const settings = pageInput('logisticSetting', { tag, name, shop_id: host.shopId() })
    // After a change of account, the back button must not lead to the settings of the former account.
    const isRebound = router.currentRoute.value.name === 'logisticSetting'
    await (isRebound ? router.replace(settings) : router.push(settings))
  }
}
