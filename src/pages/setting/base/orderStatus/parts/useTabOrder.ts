import { h, ref } from 'vue'
import { $api } from '@/api'
import TipsBody from '@/components/kit/TipsBody.vue'
import { usePageInput } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderTab } from '@/types/setting'
import { askEither } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { $toast, underMask } from '@/utils/toast'

/**
 * The tabs in the order that "恢复默认排序" restores: the one before the last save on this phone. Until something is
 * saved, it is the one that this page loaded first.
 */
function formerOrder() {
  const stored: unknown = getAppLocalStorage('orderStatus')
  return Array.isArray(stored) ? (stored as OrderTab[]) : []
}

const ask = (title: string, text: string, confirm: string) =>
  askEither({ title, body: () => h(TipsBody, { text }), confirmBtn: { text: confirm } })

/** The tabs of the order list while they are being arranged. */
export function useTabOrder() {
  const settings = useSettingStore()
  const { moduleClick } = useStatistic(usePageInput<{ parentName?: string }>().value.parentName ?? '')
  const { isSending, submit } = useSubmit()
  const tabs = ref<OrderTab[]>([])
  let loaded: OrderTab[] = []

  function take(records: OrderTab[]) {
    tabs.value = [...records]
    loaded = [...records]
  }

  const asked = useLoad(async () => {
    take(await settings.getOrderTabs())
    if (!formerOrder().length) localStorage('orderStatus', loaded)
    return loaded
  })

  const send = () =>
    submit(async () => {
      const wanted = tabs.value.map(({ value }) => value).join(',')
      // The mask stops the user from dragging meanwhile: that change would be lost.
      await underMask(() => $api.call('/setting/setOrderTabsSort/', { tabs: wanted }))
      $toast('设置成功')
      localStorage('orderStatus', loaded)
      // If the new tabs fail to load below, the order list loads them itself.
      settings.setOrderTabs([])
      // A user who left before the answer came is already at the order list, which needs the new tabs.
      eventBus.$emit('refreshOrderTabs')
      take(await settings.getOrderTabs(true))
    })

  async function save() {
    if (!(await ask('排序确认', '保存后状态排序将会发生变化是否确认改变', '确认保存'))) return
    void moduleClick({ module: 'BaseSave' })
    await send()
  }

  async function restore() {
    if (!(await ask('恢复默认排序', '恢复后，将按照系统默认排序进行展示', '确认恢复'))) return
    const former = formerOrder()
    if (!former.length) return
    tabs.value = former
    void moduleClick({ module: 'BaseReset' })
    await send()
  }

  return { asked, tabs, isSending, save, restore }
}
