import { useRouter } from 'vue-router'

/** Goes one page back; a page that a link has opened, with nothing before it, gives way to the main page. */
export function useBack() {
  const router = useRouter()
  return () => {
    if (window.history.state?.back) router.back()
    else router.replace('/')
  }
}
