/*
 * Leads to a provider's own page, or binds the shop to an account that another shop already has.
 * `authWithUrl` decides between the two: if the loaded info allows sharing, it asks the user
 * first. `authUrl` can also be used alone, when there is nothing to share.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { sendFrom } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import type { AuthInfo, LogisticEntry, MainShop } from '@/types/logistic'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import type { LogisticHost } from '../host'
import LogisticAuthTips from './LogisticAuthTips.vue'
import LogisticShareAccount from './LogisticShareAccount.vue'
import { report } from './report'

type Provider = Pick<LogisticEntry, 'tag' | 'name'>

/** Binds a courier company on its own page, or lets the shop share the account of another shop. */
export function useAuthPage(host: LogisticHost) {
  const router = useRouter()

  /** Opens the courier company's page. When the binding succeeds, the browser page opens the company's settings. */
  function authUrl({ tag, name }: Provider, url?: string, countedAs = host.page) {
    // `countedAs` lets a sheet count the jump under its own name instead of the page's.
    report(countedAs, tag, 'auth_url__jump')
    const about = { logistic_tag: tag, logistic_name: name, shop_id: host.shopId() }
    return router.push(pageInput('/webview', { url, channel: 'logistic', ...about }, { hidden: true }))
  }

  // Answers true for sharing and false for a new account.
  const wantsShared = (logisticName?: string) =>
    openSheet<boolean>((sheet) => ({
      title: '授权提示',
      component: LogisticAuthTips,
      options: {
        logisticName,
        buttons: [
          { text: '授权新账号', cb: () => sheet.answer(false) },
          { text: '共用绑定', class: 'primary', cb: () => sheet.answer(true) },
        ],
      },
      showFooter: true,
      zIndex: level.drawer,
    }))

  async function authWithShare(channel: string) {
    const ask = () => $api.call<MainShop[]>('/logistic/mainShops/', { channel }, 'get')
    // The shops are loaded before the sheet opens, so it starts with its complete list.
    const { data } = await whileHere(underMask(ask))
    await openSheet<void>((sheet) => {
      // `main_id` is the shop that owns the account, `shop_id` the one that joins it. If the
      // request is refused, the sheet stays open for another try.
      const { confirm, beforeClose } = sendFrom(sheet, async ({ id: main_id }: MainShop) => {
        await $api.call('/logistic/openSubAccount/', { main_id, channel, shop_id: host.shopId() })
        $toast('共用账号绑定成功')
      })
      return {
        title: '共用账号',
        component: LogisticShareAccount,
        options: { shopList: listOf(data) },
        events: { confirmShare: confirm },
        beforeClose,
        zIndex: level.drawer,
      }
    })
  }

  /** `info`: what was loaded last about a courier company. It is ignored if it is about another one. */
  async function authWithUrl(provider: Provider, url: string | undefined, info: AuthInfo) {
    const { tag, name } = provider
    // `is_share` may be text or a number: "2" allows sharing, while a missing value becomes NaN
    // and doesn't.
    const canShare = info.logistic_tag === tag && Number(info.is_share) > 0
    // The answer false falls through to the provider's page.
    if (canShare && (await wantsShared(name))) return authWithShare(tag)
    await authUrl(provider, url)
  }

  return { authUrl, authWithUrl }
}
