import { computed, defineComponent, h, ref, type Component } from 'vue'
import DataEmpty from '@/components/kit/DataEmpty.vue'
import QvrPage from '@/components/kit/QvrPage.vue'
import { useGoodsStore } from '@/store/modules/goods'
import { useSettingStore } from '@/store/modules/setting'

/**
 * Who may open a page. `isSuper`: a chain's head office. `seesIncome`: the head office and the stores whose
 * prices it controls; in both, the account must be allowed to see amounts.
 */
export type ChainNeed = 'isSuper' | 'seesIncome'

/**
 * Shows the page to those who may open it, and "暂无权限" to others. The result has the page's own name, by which `useKeep`
 * keeps pages alive.
 */
export const chainPage = (page: Component, need: ChainNeed) =>
  defineComponent(
    () => {
      const store = useGoodsStore()
      const settings = useSettingStore()
      const mayOpen = {
        isSuper: () => store.isSuper,
        seesIncome: () => store.isPriced && Number(settings.getSettingConfig.query_order_fee ?? 1) > 0,
      }[need]
      /** The rights failed to load: the page opens, and the service refuses what isn't allowed. */
      const isFailed = ref(false)
      const isKnown = computed(() => !!store.quotePower || isFailed.value)
      if (!store.quotePower) store.getQuotePower().catch(() => (isFailed.value = true))

      const notice = () => (isKnown.value ? h(DataEmpty, { type: 'no_access', text: '暂无权限' }) : undefined)
      return () => (isFailed.value || mayOpen() ? h(page) : h(QvrPage, null, { default: notice }))
    },
    { name: page.name },
  )
