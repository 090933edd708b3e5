import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { agreeToCall } from '@/components/delivery/dispatch/lastLook'
import { goOnWith, submitChange } from '@/components/order/changeOrder'
import { API_ELEME } from '@/config/settings'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import type { AppMessage } from '@/types/app'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { $toast, ownMask, underMask } from '@/utils/toast'

/**
 * What the staff can do with the messages that wait for them. `done` runs after each message that is dealt
 * with. A message that isn't dealt with stays in the list.
 */
export function usePending(done = () => {}) {
  const router = useRouter()
  const app = useAppStore()
  const settings = useSettingStore()

  const send = (path: string, about: string | number = '', more = {}) => {
    const { baseUrl, orderId: id } = orderRoot(about)
    return $api.call(`${baseUrl}${path}`, { id, ...more })
  }

  /** Filters the store's current list, because new messages may have come meanwhile. */
  function remove(handled: AppMessage[]) {
    const ids = handled.map(({ id }) => id)
    app.setMessage(app.message.filter(({ id }) => !ids.includes(id)))
    done()
  }

  /** Shows why the service refused, and loads the list again: another phone may have dealt with the message. */
  function fail(error: unknown) {
    showFailure(error)
    app.initMessage().catch(() => {})
  }

  /**
   * Asks the user if a courier was called meanwhile. `object_id` may not be an order's number: then the service
   * refuses to tell, and the dispatch goes ahead without waiting for a list, which would never show that number.
   */
  const agree = (id: string) =>
    agreeToCall({ id }).catch((error: Failure) => {
      if (error.errno === undefined) throw error
      goOnWith(id)
    })

  /** Tells the service whether a dispatch may go ahead. */
  async function answer(message: AppMessage, confirm: 0 | 1) {
    const order = String(message.object_id)
    const tell = async () => !!(await send('/delivery/confirm/', order, { confirm })).data
    const cover = ownMask()
    try {
      if (confirm) await cover(() => agree(order))
      if (!(await cover(() => submitChange(order, tell)))) return
      remove([message])
      $toast('操作成功')
    } catch (error) {
      fail(error)
    }
  }

  async function ignore(message: AppMessage) {
    await send('/message/ignore/', message.id)
    remove([message])
  }

  function acknowledge(message: AppMessage) {
    if (message.event === 'taskDone') {
      void router.push({ name: 'channel' })
      return ignore(message).catch(fail)
    }
    return underMask(async () => {
      if (message.event === 'updateSetting') await settings.renewSetting()
      await ignore(message)
    }).catch(fail)
  }

  /** Asks before it deletes a dispatch question: the dispatch waits for an answer, which can't be given afterwards. */
  async function discard(message: AppMessage) {
    if (message.event === 'dispatchConfirm')
      await $confirmNew({ title: '此消息还未处理，确定删除？', stays: true })
    await acknowledge(message)
  }

  async function dismissAll() {
    const all = app.message
    await $confirmNew({ title: '还有未处理的消息，关闭将忽略全部消息?', stays: true })
    await underMask(async () => {
      const { is_eleme } = await settings.getSetting()
      const roots = Number(is_eleme) === 1 ? ['', API_ELEME] : ['']
      for (const root of roots) await $api.call(`${root}/message/clear/`, {}, 'get')
      remove(all)
    }).catch(fail)
  }

  return { answer, acknowledge, discard, dismissAll }
}
