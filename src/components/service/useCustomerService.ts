import { useRouter } from 'vue-router'
import { Config } from '@/config'
import { siteBaseUrl } from '@/config/settings'
import { platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { onThisView, whileHere } from '@/utils/layers'
import { service } from '@/utils/service'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'

interface Customer {
  /** 1: this merchant can open customer service from the app. */
  customer_type?: number | string
  customer?: { phone?: string }
}

/** Connects the merchant with customer service. */
export function useCustomerService() {
  const router = useRouter()
  const { openLink } = useLink()

  /** Android opens customer service in the browser page, iOS in another app. */
  async function openChannel(refer: string) {
    const request = { scene: 'app', refer, token: service.getToken() }
    if (Config.device.isAndroid) {
      const url = `${Config.customerAndroidUrl}?${new URLSearchParams(request)}`
      return router.push(pageInput('/webview', { url, title: '沃岚' }, { hidden: true }))
    }
    const { link = '' } = await whileHere(useAppStore().getCSLink(request))
    await platform.system.open(link)
  }

  const openHelp = () => openLink(`${siteBaseUrl}/help/page/?id=56`, { login: true })

  /**
   * `refer` tells customer service which page the user comes from. A merchant who can't open customer service from the
   * app gets the help page, or what the caller gives as `openDefault`, such as a phone call.
   */
  async function contactService(
    refer: string,
    { customer_type, customer }: Customer = service.getMerchantInfo(),
    openDefault: (phone: string) => void = openHelp,
  ) {
    const isHere = onThisView()
    if (Number(customer_type) === 1) {
      try {
        return await openChannel(refer)
      } catch {
        // The default below always works.
      }
    }
    if (isHere()) openDefault(customer?.phone ?? '')
  }

  return { contactService }
}
