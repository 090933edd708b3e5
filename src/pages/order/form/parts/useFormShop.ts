import { computed, ref, shallowRef, watch } from 'vue'
import { useRouter } from 'vue-router'
import ShopCard from '@/components/shop/ShopCard.vue'
import { searchRow } from '@/composables/pickers'
import { useBusEvent } from '@/composables/useBusEvent'
import { useAppStore } from '@/store/modules/app'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { useShopStore } from '@/store/modules/shop'
import type { FormShop } from '@/types/orderForm'
import type { ShopDetail } from '@/types/shop'
import { listOf } from '@/utils/data'

/** Stands for the shop that the service will choose. */
const nearest: FormShop = {
  id: 0,
  title: '自动派单',
  address: '如未选择门店，将根据距离自动派单到就近门店',
}

const isSame = (one: FormShop, other: FormShop) => String(one.id) === String(other.id)

/** The dispatch shop of the form. A new order begins with the first one. */
export function useFormShop({ isNew }: { isNew: boolean }) {
  const form = useOrderFormStore()
  const app = useAppStore()
  const router = useRouter()

  /** Nothing until the service has answered. */
  const shops = shallowRef<FormShop[]>()
  /** With a single shop there is nothing to choose. Until the list comes, the account's own shops tell. */
  const isOnly = ref(app.getAccessShops.length === 1)

  async function load() {
    const [{ data }] = await Promise.all([
      useShopStore().getShopPageList({ page: 1, keyword: '' }),
      // It tells whether orders can go to the nearest shop.
      app.appIndex({ _q: ['order_config'] }).catch(() => {}),
    ])
    const list = listOf(data?.data)
    const isAutomatic = list.length > 1 && Number(app.orderConfig.auto_appoint_shop) > 0
    shops.value = isAutomatic ? [nearest, ...list] : list
    isOnly.value = list.length === 1
  }
  // Without the list the card stays empty, but leads to the shops.
  load().catch(() => (isOnly.value = false))

  function choose(shop: FormShop) {
    form.shop = shop
    form.getForm.shop_id = shop.id ?? 0
  }

  // Not in `load`: who has left the form meanwhile has no more to do with it.
  watch([shops, () => form.getForm], ([list = []]) => {
    if (isNew && !form.shop && list[0]) choose(list[0])
  })

  const shown = computed<FormShop>(() => {
    // What was kept may have been corrected since.
    const { shop } = form
    if (shop) return shops.value?.find((one) => isSame(one, shop)) ?? shop
    if (!shops.value) return {}
    const address = shops.value.length ? '当前还未选择发货门店，请先选择' : '当前还未添加发货门店，请先添加'
    return { title: '选择发货门店', address, empty: true }
  })

  // Also while the form waits behind the shop's own form.
  useBusEvent('shopSaved', (saved) => {
    const shop = saved as FormShop
    shops.value = shops.value?.map((one) => (isSame(one, shop) ? shop : one))
    if (form.shop && isSame(form.shop, shop)) form.shop = shop
  })

  /** Without any shop it leads to where one is added. */
  async function pickShop(value = form.getForm.shop_id) {
    if (!Number(form.getForm.shop_id) && shops.value?.length === 0) {
      await router.push({ name: 'shopList' })
      throw 'manual'
    }
    return searchRow<ShopDetail>({
      url: '/shop/pageList/',
      value,
      checked: true,
      component: ShopCard,
      componentOptions: { edit: true },
      searchPlaceholder: '输入门店名称',
    })
  }

  const changeShop = async () => choose(await pickShop())

  return { shown, isOnly, pickShop, changeShop }
}
