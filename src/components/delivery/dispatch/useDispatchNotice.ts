import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import { useSettingStore } from '@/store/modules/setting'
import type { DispatchContext, DispatchNotice, NoticeAction } from '@/types/delivery'
import { Advert } from '@/utils/advert'
import { $confirmNew } from '@/utils/dialog'
import { isAddress, isOwnHost } from '@/utils/link'
import { service } from '@/utils/service'
import { localStorage } from '@/utils/storage'
import { $toast } from '@/utils/toast'

interface Inputs {
  /** Names the view in statistics. */
  name: string
  context: () => DispatchContext
  click: (module: string) => void
  view: (module: string) => void
  /** The merchant now dispatches in the other look. */
  onModeChanged: () => void
}

/** The service's line above the providers. Once closed it stays away, until a newer one comes. */
export function useDispatchNotice({ name, context, click, view, onModeChanged }: Inputs) {
  const router = useRouter()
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
    // Providers are opened for aggregated delivery in their list.
    if (flag === 'open_juhe_rec_dialog') {
      return void router.push(pageInput('logistic', { shop_id: context().shop_id }))
    }
    if (!url) return
    Advert.click(name, id())
    openLink(url)
    click('DeliveryOpenNotify')
  }

  async function callService({ url = '', params = {}, ...question }: NoticeAction['event']) {
    // The login goes along.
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
    if (event.type === 'CLOSE') closeNotify()
    else if (event.type === 'JUMP') openLink(event.url, { login: true })
    else if (event.type === 'API') void callService(event)
  }

  return { notice, isNoticeShown, takeNotice, openNotify, closeNotify, notifyActionHandler }
}
