import { computed, defineComponent, h, ref, type Component } from 'vue'
import DataEmpty from '@/components/kit/DataEmpty.vue'
import QvrPage from '@/components/kit/QvrPage.vue'
import { useGoodsStore } from '@/store/modules/goods'
import { useSettingStore } from '@/store/modules/setting'

/**
 * Who may open a page: a chain's head office, or, for what is earned, also the stores whose prices it controls, and there
 * those who see amounts.
 */
export type ChainNeed = 'isSuper' | 'seesIncome'

/** The page for those who may open it; the others read that they have no access. It is kept alive by the page's name. */
export const chainPage = (page: Component, need: ChainNeed) =>
  defineComponent(
    () => {
      const store = useGoodsStore()
      const settings = useSettingStore()
      const mayOpen = {
        isSuper: () => store.isSuper,
        seesIncome: () => store.isPriced && Number(settings.getSettingConfig.query_order_fee ?? 1) > 0,
      }[need]
      /** Unanswered: then the service judges what is asked for. */
      const isFailed = ref(false)
      const isKnown = computed(() => !!store.quotePower || isFailed.value)
      if (!store.quotePower) store.getQuotePower().catch(() => (isFailed.value = true))

      const notice = () => (isKnown.value ? h(DataEmpty, { type: 'no_access', text: '暂无权限' }) : undefined)
      return () => (isFailed.value || mayOpen() ? h(page) : h(QvrPage, null, { default: notice }))
    },
    { name: page.name },
  )
