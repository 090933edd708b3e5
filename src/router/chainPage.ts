import { computed, defineComponent, h, ref, type Component } from 'vue'
import DataEmpty from '@/components/kit/DataEmpty.vue'
import QvrPage from '@/components/kit/QvrPage.vue'
import { useGoodsStore } from '@/store/modules/goods'

/** Who may open a page: a chain's head office, or also the stores whose prices it controls. */
export type ChainNeed = 'isSuper' | 'isPriced'

/** The page for those who may open it; the others read that they have no access. It is kept alive by the page's name. */
export const chainPage = (page: Component, need: ChainNeed) =>
  defineComponent(
    () => {
      const store = useGoodsStore()
      /** Unanswered: then the service judges what is asked for. */
      const isFailed = ref(false)
      const isKnown = computed(() => !!store.quotePower || isFailed.value)
      if (!store.quotePower) store.getQuotePower().catch(() => (isFailed.value = true))

      const notice = () => (isKnown.value ? h(DataEmpty, { type: 'no_access', text: '暂无权限' }) : undefined)
      return () => (isFailed.value || store[need] ? h(page) : h(QvrPage, null, { default: notice }))
    },
    { name: page.name },
  )
