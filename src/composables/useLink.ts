import { useRouter } from 'vue-router'
import { isAddress, withLogin } from '@/utils/link'
import { pageInput } from './pageInput'

interface LinkOptions {
  /** The service's own hosts get the login token. */
  login?: boolean
  /** For the bar of the browser page. */
  title?: string
  hideClose?: boolean
}

/**
 * Opens what the service names: a path is a page of the client, an address opens in the browser page. Resolves once that
 * is on show.
 */
export function useLink() {
  const router = useRouter()

  async function openLink(url = '', { login, ...bar }: LinkOptions = {}) {
    if (!url) return
    // Its address can hold the token, so it stays out of ours.
    const browser = () =>
      pageInput('/webview', { ...bar, url: login ? withLogin(url) : url }, { hidden: true })
    await router.push(isAddress(url) ? browser() : url)
  }

  return { openLink }
}
