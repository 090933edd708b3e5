/*
 * Loads the menu and the account balances of the "我的" page into their stores and reacts to taps on
 * its entries. Loading starts during setup and runs again on two bus events. A tapped entry first
 * loses its mark as new, then runs its own action if its flag has one, or else opens its link.
 * Signing out and opening production go through `submit` as chains of awaited steps, so a step
 * that rejects keeps the later ones from running.
 */
import { computed, onMounted, reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { useCustomerService } from '@/components/service/useCustomerService'
import { useBusEvent } from '@/composables/useBusEvent'
import { useFresh } from '@/composables/useFresh'
import { useLink } from '@/composables/useLink'
import { useMissed } from '@/composables/useMissed'
import { useSubmit } from '@/composables/useSubmit'
import { Config } from '@/config'
import { useAccountStore } from '@/store/modules/account'
import { useMyStore } from '@/store/modules/my'
import { useRootStore } from '@/store/modules/root'
import { logOut } from '@/store/session'
import { loginDevice } from '@/utils/device'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { service } from '@/utils/service'
import { Statistic } from '@/utils/statistic'
import { wait } from '@/utils/timing'
import { underMask } from '@/utils/toast'
import { menuGroups, type MenuItem } from './menu'

/** Content that comes within these milliseconds is drawn together, so late parts don't move early ones. */
const SOON = 200
/**
 * Milliseconds after which the hint about customer service disappears.
 */
const HINT = 5000

/** The entries of the page "我的", and what they do. */
export function useHub() {
  const router = useRouter()
  const { openLink } = useLink()
  const { submit } = useSubmit()
  const { contactService } = useCustomerService()
  const root = useRootStore()
  const my = useMyStore()
  const account = useAccountStore()

  const menuData = computed(() => my.menuData ?? {})
  const groups = computed(() => menuGroups(account.getAccountDetail, menuData.value))
  /** Which entries are marked as new. */
  const marks: Record<string, boolean | undefined> = reactive(Config.update)

  async function loadBalances() {
    try {
      const accounts = await my.getLogisticAccount()
      // A failure is caught per account, so the other balances still load. The outer `catch` is
      // left for the account list itself.
      await Promise.all(accounts.map((each) => my.getBalance(each).catch(showFailure)))
    } catch (error) {
      showFailure(error)
    }
  }

  function load() {
    root.getUpdateCache()
    return Promise.all([my.getMenuData().catch(showFailure), loadBalances()])
  }

  // With a menu already in the store the page is ready at once. Otherwise it waits for `load` or
  // for `SOON`, whichever comes first, so a slow service delays it by about 200 ms at most.
  const isReady = ref(!!my.menuData)
  void Promise.race([load(), wait(SOON)]).then(() => (isReady.value = true))
  useBusEvent('loginSwitch', load)
  useBusEvent('updateMenu', load)
  // Entries that failed to load look like missing rights, so loading is tried again.
  useMissed(() => (my.menuData && my.accounts) || load())
  // After a recharge the old balance could make the user pay again.
  useFresh(() => my.accounts && loadBalances())

  const isServiceHinted = ref(false)
  onMounted(() => {
    Statistic.eventTrig('page', { action: 'init_my' })
    // A missing setting becomes NaN, which is not above 0, so the hint is shown then too. The
    // visit is counted before this check, hence also when no hint follows.
    if (Number(service.getCustomerService().setting) > 0) return
    service.setCustomerService({ setting: 1 })
    isServiceHinted.value = true
    setTimeout(() => (isServiceHinted.value = false), HINT)
  })

  const signOut = () =>
    submit(async () => {
      await $confirmNew({ title: '确定退出登录?', titleAlign: 'center' })
      await underMask(() => $api.call('/login/out/', { cid: loginDevice().cid }, 'get'))
      await router.replace('/login')
      // The session is ended last: if the call fails, the user stays signed in on this page.
      logOut()
    })

  const openProduction = () =>
    submit(async () => {
      const ask = () => $api.call<string>('/plugin/getMerchantToken/', { tag: 'ORDER_MAKER' })
      const { data } = await whileHere(underMask(ask))
      service.setMakeToken({ token: data ?? '' })
      await router.push('/make/index')
    })

  const actions: Record<string, () => unknown> = { logout: signOut, orderproduction: openProduction }

  function open({ flag, path }: MenuItem) {
    if (marks[flag]) {
      // `marks` is a reactive view of `Config.update` itself, so this changes the shared object as
      // well.
      marks[flag] = false
      root.setUpdateCache(flag as keyof typeof Config.update)
    }
    if (actions[flag]) actions[flag]()
    else openLink(path, { login: true })
  }

  return {
    menuData,
    groups,
    marks,
    isReady,
    isServiceHinted,
    open,
    openLink: (url?: string) => openLink(url, { login: true }),
    callService: () => contactService('my', { customer_type: menuData.value.customer_type ?? 0 }),
  }
}
