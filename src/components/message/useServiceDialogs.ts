import { $api, showFailure } from '@/api'
import type { AdvertInfo } from '@/components/kit/Advert.vue'
import type { Notice } from '@/components/kit/NoticeDialog.vue'
import { siteBaseUrl } from '@/config/settings'
import { level } from '@/styles/tokens'
import { Advert } from '@/utils/advert'
import { Popup } from '@/utils/popup'
import { service } from '@/utils/service'
import { useLink } from '@/composables/useLink'

const pause = 1000

/** A run of the app shows only one notice, advert or rating request: the first one. */
let isSlotTaken = false

type Id = string | number | undefined

const isNewer = (id: Id, seen: Id) => !!id && Number(id) > Number(seen || 0)

/** The dialogs that the service asks for: notices, adverts, rating requests, agreements. */
export function useServiceDialogs() {
  const { openLink } = useLink()

  /** Opens a dialog after a pause, unless the login has changed: the dialog was meant for the former one. */
  function later(open: () => void) {
    const token = service.getToken()
    setTimeout(() => token === service.getToken() && open(), pause)
  }

  const inSlot = (open: () => void) =>
    later(() => {
      if (isSlotTaken) return
      isSlotTaken = true
      open()
    })

  function openNotice(dialogInfo: Notice) {
    inSlot(() => {
      const popup = Popup.new({
        component: () => import('@/components/kit/NoticeDialog.vue'),
        options: { dialogInfo },
        stays: true,
        zIndex: level.dialog,
        events: {
          click: () => {
            popup.destroy()
            openLink(dialogInfo.url || dialogInfo.btn_confirm_url, { login: true })
          },
          close: () => popup.destroy(),
        },
      })
      popup.show()
    })
  }

  async function notifyDialog() {
    if (!service.isLogin()) return
    try {
      const { data } = await $api.call<Notice>('/notify/dialog/')
      notifyDialogNew(data)
    } catch (error) {
      showFailure(error)
    }
  }

  function notifyDialogNew(notice?: Notice) {
    if (isNewer(notice?.id, service.getNotifyDialogById())) openNotice(notice!)
  }

  /**
   * Asks for a rating of the app, unless the user has agreed before. The phone remembers that by the request's id, so
   * after a request without one the user is asked again.
   */
  function score(request?: Notice) {
    if (request && !(Number(service.getNotifyDialog().score) > 0)) openNotice(request)
  }

  function advert(info?: AdvertInfo) {
    const id = info?.id
    if (!info || !id || !isNewer(id, service.getPopFlag())) return
    inSlot(() => {
      Advert.view('popup', id)
      const end = () => {
        service.setPopFlag(id)
        popup.destroy()
      }
      const popup = Popup.new({
        component: () => import('@/components/kit/Advert.vue'),
        options: { info },
        stays: true,
        zIndex: level.dialog,
        background: 'transparent',
        events: {
          check: () => {
            Advert.click('popup', id)
            end()
            openLink(info.url, { login: !info.url?.includes('token=') })
          },
          close: () => {
            Advert.close('popup', id)
            end()
          },
        },
      })
      popup.show()
    })
  }

  const agreementDialog = ({ id, title }: { id: string | number; title?: string }) =>
    later(() => {
      if (service.getLoginInfo().isNotifyAgreement) return
      const answer = { id, scene: 'order_list' }
      const popup = Popup.new({
        component: () => import('@/components/kit/OpenIframePopup.vue'),
        options: { link: `${siteBaseUrl}/help/privacy/`, title, btnText: '确认已阅读并同意' },
        stays: true,
        zIndex: level.dialog,
        events: {
          confirmAgree: async () => {
            popup.destroy()
            try {
              await $api.call('/protocol/agree/', answer)
              service.setLoginInfo({ ...service.getLoginInfo(), isNotifyAgreement: true })
            } catch (error) {
              // The service hasn't recorded the answer, so the next start asks again.
              showFailure(error)
            }
          },
          closeDialog: () => {
            popup.destroy()
            $api.call('/protocol/reject/', answer).catch(showFailure)
          },
        },
      })
      popup.show()
    })

  return { notifyDialog, notifyDialogNew, score, advert, agreementDialog }
}
