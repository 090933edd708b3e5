import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useScan } from '@/components/scan/useScan'
import { isOn, pageInput } from '@/composables/pageInput'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { usePageEnd } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import { level } from '@/styles/tokens'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'
import { whileHere } from '@/utils/layers'
import { player } from '@/utils/player'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import type { NewGoodsWay } from './SelectItem.vue'

/** Lets the user create a goods item in one of several ways. */
export function useNewGoods() {
  const router = useRouter()
  const store = useGoodsStore()
  const { startScan } = useScan()
  const { submit } = useSubmit()

  const pages = {
    handBuild: () => ({ name: 'goodsForm' }),
    importShop: () => pageInput('import', { isSuper: store.isSuper }),
    standardShop: () => ({ name: 'standardShop' }),
    copyBuild: () => ({ name: 'copyBuild' }),
  }

  let made: GoodsItem['id']
  const openMade = usePageEnd(() => router.push(pageInput('goodsForm', { id: made })))

  /**
   * Has the service create a goods item from its barcode, then opens its form. If the user has left
   * meanwhile, the form opens when they come back.
   */
  async function createFrom(upc: string) {
    const ask = () => $api.call<{ goodsId: GoodsItem['id'] }>(`${API_GOODS}/goods/createUpc/`, { upc })
    try {
      // Without an answer the goods item may exist all the same, and creating it by hand would duplicate it.
      const { data } = await sendOrWarn(() => underMask(ask), '商品列表')
      // Without an id the form would start another new goods item.
      if (!data?.goodsId) throw {}
      made = data.goodsId
      if (!openMade()) $toast('商品已创建')
    } catch (error) {
      if (typeof error === 'string') throw error
      const { message } = error as Failure
      const text = `${message || '未查询出商品信息'}，请手动填写商品信息`
      player.play(text).catch(() => {})
      $toast(text)
    }
  }

  /** The sheet with the choice stays open behind the scanner until a code is read. */
  const scanCode = (close: () => void) =>
    submit(async () => {
      const { code } = await startScan({
        title: '扫码创建',
        tips: '对准商品条形码进行扫描',
        tipsAt: 0.3,
        formats: ['ean13', 'code128', 'upcE', 'upcA'],
      })
      close()
      await createFrom(code)
    })

  async function buildClick() {
    // The account's rights may still be loading, or have failed to load.
    if (!store.quotePower) await whileHere(underMask(store.getQuotePower))
    if (!store.mayStore('power_goods', false)) return $toast('该门店不能创建商品')
    const way = await openSheet<Exclude<NewGoodsWay, 'scanBuild'>>((sheet) => ({
      title: '新建商品',
      titleCenter: true,
      showClose: false,
      component: () => import('./SelectItem.vue'),
      options: { isStand: isOn(store.quotePower?.isStandardProdCreated) },
      events: {
        choose: (chosen: NewGoodsWay) =>
          chosen === 'scanBuild' ? void scanCode(() => sheet.close()) : sheet.answer(chosen),
      },
      zIndex: level.sheet,
    }))
    await router.push(pages[way]())
  }

  return { buildClick }
}
