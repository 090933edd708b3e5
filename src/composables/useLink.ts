import { useRouter } from 'vue-router'
import { isAddress, withLogin } from '@/utils/link'
import { pageInput } from './pageInput'

/** Opens what the service names: a path is a page of the client, an address opens in the browser page. */
export function useLink() {
  const router = useRouter()

  /** With `login` the service's own hosts get the login token. */
  function openLink(url = '', { login = false } = {}) {
    if (!url) return
    if (!isAddress(url)) return void router.push(url)
    // Its address can hold the token, so it stays out of ours.
    router.push(pageInput('/webview', { url: login ? withLogin(url) : url }, { hidden: true }))
  }

  return { openLink }
}
