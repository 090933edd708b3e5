/*
 * Gives the about page its menu groups and the handlers for its taps. A tapped item opens its page
 * on the service's site, or deletes the account if it has no path. Deletion and the update check
 * go through one shared `submit`; clearing the map cache runs outside it.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useLink } from '@/composables/useLink'
import { useSubmit } from '@/composables/useSubmit'
import { useUpdate } from '@/components/update/useUpdate'
import { siteBaseUrl, testMerchantId } from '@/config/settings'
import { useAccountStore } from '@/store/modules/account'
import { useAppStore } from '@/store/modules/app'
import { logOut } from '@/store/session'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { clearMapCache } from '@/utils/map'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'

interface AboutItem {
  title: string
  /** A page of the service's web site. The item without one closes the account. */
  path?: string
  hidden?: boolean
}

export function useAbout() {
  const router = useRouter()
  const { openLink } = useLink()
  const { offerUpdate } = useUpdate()
  const { submit } = useSubmit()

  // Read once, when the composable is called, so a later change doesn't reach the menus. The id is
  // compared as a text, whether it comes as a number or not.
  const isTestMerchant = String(service.getMerchantInfo().id) === testMerchantId
  // Without the field, `Number(undefined)` is NaN, which isn't above 0, so the item to close the
  // account stays hidden.
  const canCancel = Number(useAccountStore().getAccountDetail.cancel_account) > 0
  const items: AboutItem[][] = [
    [{ title: '联系我们', path: '/help/page/?id=56' }],
    [
      { title: '特色功能', path: '/help/page/?id=35' },
      { title: '最佳实践', path: '/help/topic/?client=app', hidden: isTestMerchant },
      { title: '常见问题', path: '/help/question/?client=app', hidden: isTestMerchant },
    ],
    [
      { title: '授权协议', path: '/help/page/?id=57' },
      { title: '用户协议', path: '/help/page/?id=58' },
      { title: '资质公示', path: '/help/page/?id=238' },
      { title: '隐私政策', path: '/help/page/?id=64' },
      { title: '注销账号', hidden: !canCancel },
    ],
  ]
  const menus = items.map((group) => group.filter(({ hidden }) => !hidden))

  function onItemClick({ path }: AboutItem) {
    if (path) openLink(siteBaseUrl + path, { login: true })
    else void cancelAccount()
  }

  const cancelAccount = () =>
    submit(async () => {
      // If this promise rejects, nothing below runs and the account stays.
      await $confirmNew({ title: '确定注销当前账号，注销后将不可恢复?', titleAlign: 'center' })
      await $api.call('/account/delete/', { id: service.getAccountInfo().id ?? '' })
      // The session ends only after the service has accepted the deletion: if the call fails, the
      // user stays logged in. `replace` then keeps this page out of the history.
      logOut()
      $toast('注销成功')
      await router.replace('/login')
    })

  const checkUpdate = () =>
    submit(async () => {
      if (!offerUpdate(await whileHere(useAppStore().version()))) $toast('当前已经是最新版本')
    })

  async function clearCache() {
    try {
      await clearMapCache()
      $toast('缓存已清除')
    } catch {
      // Nothing was cleared, so there is nothing to tell.
    }
  }

  return { menus, onItemClick, checkUpdate, clearCache }
}
