import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useCustomerService } from '@/components/service/useCustomerService'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import type { ChannelAuthInfo, ChannelTab } from '@/types/channel'
import { whileHere } from '@/utils/layers'
import { Statistic } from '@/utils/statistic'
import { underMask } from '@/utils/toast'
import type { Binding } from './binding'
import { flows } from './flows'
import { useBindingEnd } from './useBindingEnd'

/**
 * Binds shops of sales platforms. The calling page must stay alive behind the browser page and the printer form. `page`
 * is its name, the prefix of all steps in the statistics. `contact` replaces the usual way to the support staff.
 */
export function useChannelBinding(page: string, refreshData: () => unknown, contact?: () => unknown) {
  const router = useRouter()
  const { openLink } = useLink()
  const { contactService } = useCustomerService()
  useBindingEnd(refreshData)

  const report = (action: string) => Statistic.eventTrig('register', { action: page + action })

  async function loadAuthInfo(tag: string) {
    const { data } = await $api.call<ChannelAuthInfo>('/channel/authInfo/', { tag })
    // The service writes an empty record as a list.
    return Array.isArray(data) ? {} : (data ?? {})
  }

  async function onClickChannel({ tag, name, type }: ChannelTab) {
    report(`__click_channel__${tag}`)
    const info = await whileHere(underMask(() => loadAuthInfo(tag)))
    const binding: Binding = {
      tag,
      name,
      info,
      report: (step = '') => report(`__bind_channel_${tag}${step}`),
      openBrowser(input) {
        const place = pageInput('/webview', { ...input, refer: 'bind' }, { hidden: true })
        // If a printer form is still open because saving failed, it isn't needed any more.
        if (router.currentRoute.value.name === 'printerDetail') router.replace(place)
        else router.push(place)
      },
      openHelp: (address) => openLink(address, { title: '配送绑定' }),
      contact: contact ?? (() => contactService(page)),
    }
    const platform = type === 'waiter' ? type : tag
    if (Object.hasOwn(flows, platform)) await flows[platform]!(binding)
  }

  return { onClickChannel }
}
