import { computed, nextTick, onActivated, ref, shallowRef, watch } from 'vue'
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

/** Stands for the nearest shop, which the service chooses itself. */
const nearest: FormShop = {
  id: 0,
  title: '自动派单',
  address: '如未选择门店，将根据距离自动派单到就近门店',
}

const isSame = (one: Pick<FormShop, 'id'>, other: Pick<FormShop, 'id'>) => String(one.id) === String(other.id)

/** The shop that sends the order (发货门店). In a new order the first shop is chosen. */
export function useFormShop({ isNew }: { isNew: boolean }) {
  /** Whether the form itself chooses a shop if there is none. */
  let chooses = isNew
  const form = useOrderFormStore()
  const app = useAppStore()
  const router = useRouter()

  /** Undefined until the service has answered. */
  const shops = shallowRef<FormShop[]>()
  /** With a single shop there is nothing to choose. Until the list comes, the account's own shops decide. */
  const isOnly = ref(app.getAccessShops.length === 1)

  async function load() {
    const [{ data }] = await Promise.all([
      useShopStore().getShopPageList({ page: 1, keyword: '' }),
      // `order_config` says whether orders can go to the nearest shop automatically.
      app.appIndex({ _q: ['order_config'] }).catch(() => {}),
    ])
    const list = listOf(data?.data)
    const isAutomatic = list.length > 1 && Number(app.orderConfig.auto_appoint_shop) > 0
    shops.value = isAutomatic ? [nearest, ...list] : list
    isOnly.value = list.length === 1
  }
  let loading: Promise<void>
  const isComing = ref(false)
  function ask() {
    isComing.value = true
    loading = load().finally(() => (isComing.value = false))
    // If the list fails to load, the card is shown all the same: a tap on it leads to the shops.
    loading.catch(() => (isOnly.value = false))
  }
  ask()
  // The user may have added the first shop on another page, while this form waited behind it.
  onActivated(() => !isComing.value && !shops.value?.length && ask())

  /** Runs before the save: without the list of shops, a new order would be sent from any shop. */
  async function settle() {
    if (!chooses || form.shop) return
    if (!isComing.value && !shops.value) ask()
    await loading
    // The watcher below chooses the first shop.
    await nextTick()
  }

  function choose(shop: FormShop) {
    form.shop = shop
    form.getForm.shop_id = shop.id ?? 0
  }

  // `load` doesn't choose the shop: after the user has left the form, a late answer must not change it.
  watch([shops, () => form.getForm], ([list = []]) => {
    if (chooses && !form.shop && list[0]) choose(list[0])
  })

  const shown = computed<FormShop>(() => {
    // The chosen shop's data may have been corrected since, so the list's version is shown.
    const { shop } = form
    if (shop) return shops.value?.find((one) => isSame(one, shop)) ?? shop
    if (isComing.value) return { title: '选择发货门店', address: '加载中...' }
    const address =
      shops.value?.length === 0 ? '当前还未添加发货门店，请先添加' : '当前还未选择发货门店，请先选择'
    return { title: '选择发货门店', address, empty: true }
  })

  // These events also arrive while the form waits behind the shop's own form.
  useBusEvent('shopSaved', (saved) => {
    const shop = saved as FormShop
    shops.value = shops.value?.map((one) => (isSame(one, shop) ? shop : one))
    if (form.shop && isSame(form.shop, shop)) form.shop = shop
  })
  useBusEvent('shopDeleted', (id) => {
    if (form.shop && isSame(form.shop, { id: Number(id) })) {
      form.shop = undefined
      form.getForm.shop_id = 0
      chooses = true
    }
    shops.value = undefined
    ask()
  })

  /** Lets the user choose a shop. If the merchant has none, opens the shop list, where one can be added. */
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
      componentOptions: { edit: true, 'data-harmless': true },
      searchPlaceholder: '输入门店名称',
    })
  }

  const changeShop = async () => choose(await pickShop())

  return { shown, isOnly, pickShop, changeShop, settle }
}
