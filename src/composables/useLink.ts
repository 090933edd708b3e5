import { useRouter } from 'vue-router'
import { isAddress, withLogin } from '@/utils/link'
import { pageInput } from './pageInput'

interface LinkOptions {
  /** True: adds the login token, but only for the service's own hosts. */
  login?: boolean
  /** Title for the bar of the browser page (`/webview`). */
  title?: string
  hideClose?: boolean
}

/**
 * Opens a link from the service: a path opens a page of the client, a web address opens in the browser page
 * (`/webview`). Resolves once that page is shown.
 */
export function useLink() {
  const router = useRouter()

  async function openLink(url = '', { login, ...bar }: LinkOptions = {}) {
    if (!url) return
    // The web address can contain the login token, so it must not appear in the client's own address.
    const browser = () =>
      pageInput('/webview', { ...bar, url: login ? withLogin(url) : url }, { hidden: true })
    await router.push(isAddress(url) ? browser() : url)
  }

  return { openLink }
}
