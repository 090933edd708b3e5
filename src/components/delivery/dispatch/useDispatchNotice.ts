import { ref } from 'vue'
import { $api, showFailure } from '@/api'
import { useJuhe } from '@/components/logistic/juhe/useJuhe'
import { useLink } from '@/composables/useLink'
import { useSettingStore } from '@/store/modules/setting'
import type { DispatchContext, DispatchNotice, NoticeAction } from '@/types/delivery'
import { Advert } from '@/utils/advert'
import { $confirmNew } from '@/utils/dialog'
import { isAddress, isOwnHost } from '@/utils/link'
import { service } from '@/utils/service'
import { localStorage } from '@/utils/storage'
import { $toast } from '@/utils/toast'
import type { DispatchStyle } from './style'

interface Inputs {
  style: DispatchStyle
  context: () => DispatchContext
  click: (module: string) => void
  view: (module: string) => void
  /** Runs when a button of the notice has switched from the dispatch page to the popup, or back. */
  onModeChanged: () => void
  /** Loads the courier companies and their prices again. */
  reload: () => unknown
}

/** The service's notice above the courier companies. Once closed, it stays hidden until a newer one comes. */
export function useDispatchNotice({ style, context, click, view, onModeChanged, reload }: Inputs) {
  const { name, mode } = style
  const { getJuheList } = useJuhe(name)
  const { openLink } = useLink()
  const notice = ref<DispatchNotice>({})
  const isNoticeShown = ref(false)
  const id = () => notice.value.id ?? 0

  function takeNotice(latest: DispatchNotice = {}) {
    notice.value = latest
    isNoticeShown.value = Number(id()) > Number(service.getNotifyFlag())
    if (!isNoticeShown.value) return
    Advert.view(name, id())
    view('DeliveryNotifyShow')
  }

  function closeNotify() {
    isNoticeShown.value = false
    service.setNotifyFlag(id())
    Advert.close(name, id())
  }

  function openNotify() {
    const { flag, url } = notice.value
    if (mode && flag === 'open_juhe_rec_dialog') return openProviders()
    if (!url) return
    Advert.click(name, id())
    openLink(url)
    click('DeliveryOpenNotify')
  }

  /** Lets the user activate courier companies that the shop can't use yet. */
  async function openProviders() {
    if (await getJuheList(context().shop_id ?? '', reload)) notice.value.title = ''
  }

  async function callService({ url = '', params = {}, ...question }: NonNullable<NoticeAction['event']>) {
    // The request carries the login token, so it must not go to foreign hosts.
    if (isAddress(url) && !isOwnHost(url)) return
    if (Number(question.confirm)) {
      const { confirm_title: title, confirm_content: message } = question
      await $confirmNew({ title, message })
    }
    try {
      await $api.call(url, params)
    } catch (error) {
      return showFailure(error)
    }
    $toast('请求成功')
    if (params.field !== 'delivery_display_mode') return
    useSettingStore().getSetting(true).catch(showFailure)
    localStorage('deliveryDisplayMode', { times: 1 })
    onModeChanged()
  }

  function notifyActionHandler({ event }: NoticeAction) {
    if (event?.type === 'CLOSE') closeNotify()
    else if (event?.type === 'JUMP') openLink(event.url, { login: true })
    else if (event?.type === 'API') void callService(event)
  }

  return { notice, isNoticeShown, takeNotice, openNotify, closeNotify, notifyActionHandler }
}
