/*
 * Decides what a tap on a service's card opens: an information sheet whose texts depend on the
 * service and on whether it is switched on. `openServe` picks the texts and passes them to
 * `openInfo`, which builds the sheet. Only a service that is on gets the footer with buttons for
 * switching it off and for contacting customer service. The texts themselves can also lead to
 * customer service or to the notification settings, through events.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useCustomerService } from '@/components/service/useCustomerService'
import { followed } from '@/composables/listChanges'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import {
  SERVICE_HOURS,
  WALLET_SERVICE_TYPE_DELIVERY,
  WALLET_SERVICE_TYPE_MAP,
  type WalletServiceInfo,
} from '@/lib/const/wallet'
import { level } from '@/styles/tokens'
import type { WalletService } from '@/types/wallet'
import { escapeText } from '@/utils/markup'
import { openSheet, type Sheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** For services that can be switched off: the names of their buttons in the statistics. */
const clicks: Record<string, { close: string; contact: string } | undefined> = {
  sms: { close: 'WalletSmsClose', contact: 'WalletSmsCustomer' },
  express: { close: 'WalletExpressClose', contact: 'WalletExpressOpenedCustomer' },
  express_delivery: { close: 'WalletExDeliveryClose', contact: 'WalletExDeliveryCustomer' },
}

/** What opens when the card of a paid service is tapped. */
export function useWalletServices() {
  const router = useRouter()
  const { contactService } = useCustomerService()
  const { moduleClick, moduleView } = useStatistic('wallet')
  const { submit } = useSubmit()

  const switchOff = (flag: string, sheet: Sheet<void>) =>
    submit(async () => {
      // Started before the click is reported, and awaited only afterwards.
      const request = followed(() => underMask(() => $api.call('/plugin/switch/', { tag: flag, status: 0 })))
      // The `!` here and in `contact` holds as long as each service with an `on` text has an entry
      // in `clicks`, because only those get the buttons. Add both together, or the tap throws.
      void moduleClick({ module: clicks[flag]!.close })
      // If this is rejected, the success toast is skipped and the sheet isn't closed from here.
      await request
      $toast('关闭成功')
      void moduleView({ module: 'WalletExpressCloseSuccess' })
      sheet.close()
    })

  function contact(flag: string) {
    void contactService('wallet')
    void moduleClick({ module: clicks[flag]!.contact })
  }

  // Unlike `contact`, this can be called for any service, so it must not look the flag up in
  // `clicks`. Its click is reported for just one service.
  function contactFromInfo(flag: string) {
    void contactService(WALLET_SERVICE_TYPE_MAP.has(flag) ? 'ServerInfo' : '')
    if (flag === WALLET_SERVICE_TYPE_DELIVERY) void moduleClick({ module: 'WalletExpressNoOpenedCustomer' })
  }

  const openInfo = (flag: string, info: Partial<WalletServiceInfo>, canSwitchOff = false) =>
    openSheet<void>((sheet) => ({
      title: info.title,
      component: () => import('./ServiceInfo.vue'),
      options: {
        info,
        flag,
        buttons: [
          { text: '关闭功能', cb: () => void switchOff(flag, sheet) },
          {
            text: '联系客服',
            class: 'primary',
            cb() {
              // Closed first, so that the sheet doesn't stay open behind customer service.
              sheet.close()
              contact(flag)
            },
          },
        ],
      },
      events: {
        contact: () => contactFromInfo(flag),
        openSetting: () => void router.push({ name: 'settingNotify' }),
      },
      showFooter: canSwitchOff,
      zIndex: level.sheet,
    }))

  /** A service that this client doesn't know is explained with the texts of its card. */
  function openServe({ flag, name, description, open_status }: WalletService) {
    const known = WALLET_SERVICE_TYPE_MAP.get(flag)
    if (!known) return openInfo(flag, { title: escapeText(name), description, time: SERVICE_HOURS })
    // Entries without `on` have a single text, whatever the status.
    if (!('on' in known)) return openInfo(flag, known)
    // `Number` makes '1' and 1 count alike as switched on. Any other status, a missing one
    // included, shows the `off` text without buttons.
    return Number(open_status) === 1 ? openInfo(flag, known.on, true) : openInfo(flag, known.off)
  }

  return { openServe }
}
