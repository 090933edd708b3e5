import { useRouter } from 'vue-router'
import { Config } from '@/config'
import { siteBaseUrl } from '@/config/settings'
import { platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { service } from '@/utils/service'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'

interface Customer {
  /** 1: served inside the app. */
  customer_type?: number | string
  customer?: { phone?: string }
}

/** Brings the merchant to the people behind the service. */
export function useCustomerService() {
  const router = useRouter()
  const { openLink } = useLink()

  /** Android shows it in the browser page, iOS in another app. */
  async function openChannel(refer: string) {
    const request = { scene: 'app', refer, token: service.getToken() }
    if (Config.device.isAndroid) {
      const url = `${Config.customerAndroidUrl}?${new URLSearchParams(request)}`
      return router.push(pageInput('/webview', { url, title: '沃岚' }, { hidden: true }))
    }
    const { link = '' } = await useAppStore().getCSLink(request)
    await platform.system.open(link)
  }

  const openHelp = () => openLink(`${siteBaseUrl}/help/page/?id=56`, { login: true })

  /**
   * `refer` names the page that asks. Who isn't served inside the app gets the help page, or what the
   * caller offers instead, such as a call.
   */
  async function contactService(
    refer: string,
    { customer_type, customer }: Customer = service.getMerchantInfo(),
    openDefault: (phone: string) => void = openHelp,
  ) {
    if (Number(customer_type) === 1) {
      try {
        return await openChannel(refer)
      } catch {
        // The default way is always there.
      }
    }
    openDefault(customer?.phone ?? '')
  }

  return { contactService }
}
