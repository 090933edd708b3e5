import {
  CHANNEL_EBAI,
  CHANNEL_ELEME,
  CHANNEL_FERNLO,
  CHANNEL_RIDAVOVOV,
  CHANNEL_SWIFTBUY,
  CHANNEL_VELMORA,
  CHANNEL_WEIDIAN,
  CHANNEL_YOUZAN2,
} from '@/lib/const/channel'
import { siteBaseUrl } from '@/config/settings'
import { useAppStore } from '@/store/modules/app'
import { useChannelStore } from '@/store/modules/channel'
import { level } from '@/styles/tokens'
import type { BindingPages, ChannelAuthMode } from '@/types/channel'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'
import { openBindingSheet, type Binding } from './binding'
import OauthCode from './OauthCode.vue'
import PoiCode from './PoiCode.vue'
import PrinterFirst from './PrinterFirst.vue'

type Step = (binding: Binding, mode: ChannelAuthMode) => unknown

const askPage = async (channel: string, page?: ChannelAuthMode['id']) =>
  (await whileHere(underMask(() => useChannelStore().channelRelate({ channel, page })))).url

/** Opens the platform's page, where the merchant authorises the service. The browser page notices how that ends. */
const openPage =
  (page?: (mode: ChannelAuthMode) => ChannelAuthMode['id'], platform?: string): Step =>
  async ({ tag, openBrowser }, mode) => {
    const channel = platform ?? tag
    openBrowser({ title: '授权绑定', channel, url: await askPage(channel, page?.(mode)) })
  }
const authorise = openPage(({ id }) => id)
/** For shops whose orders another system receives too. Some platforms use the page of `CHANNEL_VELMORA` for that. */
const authoriseBeside = openPage(() => '16', CHANNEL_VELMORA)

/**
 * Phones get another page from this platform, so the client pretends to be a desktop. The browser page
 * restores the real user agent when it closes.
 */
function browseAsDesktop() {
  const app = useAppStore()
  app.setUserAgent(app.userAgent.replace('Mobile', 'Chrome'))
}

const authoriseAsDesktop: Step = async ({ tag, openBrowser }) => {
  const url = await askPage(tag)
  browseAsDesktop()
  openBrowser({ url, hideBack: true })
}

/** Names and help pages in the dialogs of platforms that want a shop's number. */
const codeTexts: Record<string, { channelName: string; help: string }> = {
  [CHANNEL_SWIFTBUY]: { channelName: '维墨', help: '/help/page/?id=131' },
  [CHANNEL_RIDAVOVOV]: { channelName: '维墨', help: '/help/page/?id=131' },
  [CHANNEL_EBAI]: { channelName: '饿了么', help: '/help/page/?id=110' },
}

/**
 * Asks for the shop's number and sends it to the service. Without waiting for the reply, it opens the platform's
 * page, where the merchant authorises the service for this shop.
 */
const bindByCode =
  (addressOf: (pages: BindingPages) => string | undefined): Step =>
  (binding, { id }) => {
    const { tag, openBrowser, openHelp } = binding
    const { channelName, help } = codeTexts[tag]!
    const isEbai = tag === CHANNEL_EBAI

    return openBindingSheet((sheet) => ({
      title: '绑定店铺',
      component: PoiCode,
      options: {
        binding,
        channelName,
        isNewOnly: isEbai,
        async bind(source_id: string, pages: BindingPages) {
          const sent = useChannelStore().channelDoAuth({
            channel: tag,
            source_id,
            source_key: isEbai ? id : undefined,
          })
          if (tag === CHANNEL_SWIFTBUY) browseAsDesktop()
          openBrowser({ url: addressOf(pages), hideBack: true })
          await sent
          sheet.close()
        },
      },
      events: { checkTips: () => openHelp(siteBaseUrl + help), done: () => sheet.close() },
      zIndex: level.sheetAbove,
    }))
  }
const bindShop = bindByCode(({ url }) => url)

const subscribe: Step = async (binding) => {
  const { tag, openBrowser, openHelp } = binding
  const { channelName } = codeTexts[tag]!
  const { url } = await openBindingSheet<BindingPages>((sheet) => ({
    title: channelName,
    component: OauthCode,
    options: { binding, channelName },
    events: {
      jumSubscribe({ extraUrl }: BindingPages) {
        openBrowser({ title: '订购服务', channel: tag, url: extraUrl })
        sheet.close()
      },
      checkTips() {
        openHelp(`${siteBaseUrl}/help/page/?id=213`)
        sheet.close()
      },
      auth: sheet.answer,
    },
    zIndex: level.sheetAbove,
  }))
  openBrowser({ title: '授权绑定', channel: tag, url })
}

/** First binds a cloud printer for the shop's orders, then goes on with `step`. */
const printerThen =
  (step: Step): Step =>
  async (binding, mode) => {
    await openBindingSheet<void>((sheet) => ({
      title: '绑定打印机',
      component: PrinterFirst,
      options: { canShare: binding.tag === CHANNEL_VELMORA },
      events: { next: sheet.answer },
    }))
    await step(binding, mode)
  }

export const contact = { contact: (binding: Binding) => binding.contact() }

/** The ways to bind a shop, by platform and by the `callback` that the service sends for each way. */
export const modeSteps: Record<string, Record<string, Step>> = {
  [CHANNEL_VELMORA]: {
    auth: authorise,
    relate: authorise,
    conflictFreeAuth: authorise,
    preAuthBindPrinter: printerThen(authorise),
  },
  [CHANNEL_SWIFTBUY]: {
    auth: bindShop,
    authUrl: authoriseAsDesktop,
    relate: authorise,
    conflictFreeAuth: authoriseBeside,
    preAuthBindPrinter: printerThen(bindShop),
  },
  [CHANNEL_RIDAVOVOV]: {
    auth: bindShop,
    relate: authorise,
    conflictFreeAuth: authoriseBeside,
    preAuthBindPrinter: printerThen(bindShop),
  },
  [CHANNEL_ELEME]: {
    auth: authorise,
    relate: authorise,
    conflictFreeAuth: authorise,
    preAuthBindPrinter: printerThen(authorise),
  },
  [CHANNEL_EBAI]: {
    auth: bindShop,
    oauth: subscribe,
    conflictFreeAuth: bindByCode(({ extraUrl }) => extraUrl),
    preAuthBindPrinter: printerThen(bindShop),
  },
  [CHANNEL_WEIDIAN]: { auth: openPage() },
  [CHANNEL_FERNLO]: contact,
  [CHANNEL_YOUZAN2]: contact,
}
