import { computed, reactive, ref } from 'vue'
import { $api, showFailure } from '@/api'
import { usePageInput } from '@/composables/pageInput'
import { openSelector, pickMany } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { ACCOUNT_TYPE_MAP } from '@/lib/const/account'
import { useAccountStore } from '@/store/modules/account'
import { useSettingStore } from '@/store/modules/setting'
import { useShopStore } from '@/store/modules/shop'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import type { ShopDetail } from '@/types/shop'
import { isSuperAdmin } from '@/utils/access'
import { partsOf, stillIn } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { service } from '@/utils/service'
import { $loading, $toast } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import { fillForm, findFault, newAccount, submitFields } from './accountForm'

/** Reply code of a refusal that is shown in a dialog until the user has read it. */
const REFUSED = 1002

/** Adds or changes a staff account. Everybody may look, but only the super admin can change other people's accounts. */
export function useAccountForm() {
  const { id = '' } = usePageInput<{ id: string | number }>().value
  const accounts = useAccountStore()
  const back = useBack()

  const me = service.getAccountInfo()
  const isAdmin = isSuperAdmin(me)
  const isEdit = Number(id) > 0
  const isOwn = isEdit && String(id) === String(me.id)
  const canSave = isAdmin || isOwn

  const form = reactive(fillForm(newAccount))
  const stored = storedRecord(
    () => form,
    async () => {
      if (!isEdit) return {}
      const known = await accounts.accountDetail(id)
      if (!known.id) throw { message: '账号不存在' } satisfies Failure
      return fillForm(known)
    },
    [['type', 'access']],
  )
  const account = useLoad(stored.load)

  /** Always loaded for this form: other lists may hold fewer shops, and "全部门店" would be wrong. */
  const shops = ref<ShopDetail[]>()
  const shopIds = computed(() => shops.value?.map((shop) => shop.id))

  async function loadShops() {
    shops.value = await useShopStore().getShopList()
  }
  // If the shops can't be loaded, a tap on their row loads them again.
  if (isAdmin) loadShops().catch(() => {})

  /** Without shops that have been deleted. */
  const managed = computed(() => stillIn(shopIds.value, partsOf(form.shop_id)))
  const hasAllShops = computed(
    () =>
      form.shop_id === '0' || (managed.value.length > 0 && managed.value.length === shopIds.value?.length),
  )
  const shopText = computed(() => (hasAllShops.value ? '全部门店' : `选择${managed.value.length}个门店`))

  async function onSelector() {
    const question = { title: '选择账号角色', value: form.type, options: ACCOUNT_TYPE_MAP }
    const { value } = await openSelector(question)
    const { type, access } = account.data!
    Object.assign(form, { type: value, access: value === type ? access : ACCOUNT_TYPE_MAP[value]!.access })
  }

  async function shopSelect() {
    if (!shops.value) {
      $loading.open()
      try {
        await whileHere(loadShops())
      } catch (error) {
        return showFailure(error)
      } finally {
        $loading.close()
      }
    }
    const chosen = await pickMany({
      title: '管辖门店',
      options: shops.value!,
      value: hasAllShops.value ? shopIds.value : managed.value,
      filterKey: 'title',
      searchPlaceholder: '请输入门店名称',
      zIndex: level.sheet,
    })
    form.shop_id = chosen.length === shopIds.value!.length ? '0' : chosen.join()
  }

  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  function ready() {
    // Keyboards add a space after a suggested word.
    const own = { ...form, real_name: form.real_name.trim(), account_name: form.account_name.trim() }
    const message = findFault(own, { isNew: !isEdit })
    if (message) throw { message } satisfies Failure
    const { password } = own
    if (password && validateForm({ key: 'password', value: password, space: true })) throw {}
    return { ...submitFields(own), id: isEdit ? id : 0 }
  }

  const save = () =>
    submit(async () => {
      try {
        await stored.save(ready, (fields) => $api.call('/account/submit/', fields))
      } catch (error) {
        const { errno, message } = error as Failure
        if (Number(errno) !== REFUSED) throw error
        return $confirmNew({ type: 'alert', title: message, titleAlign: 'center', confirmBtnText: '知道了' })
      }
      if (isOwn) takeOwnName()
      $toast(isEdit ? '修改成功' : '添加成功')
      back()
    })

  function takeOwnName() {
    accounts.setAccountDetail({ ...service.getAccountInfo(), real_name: form.real_name.trim() })
    // The settings also tell what this account may see, such as amounts. A failure isn't toasted: the account is
    // saved, and the settings load again whenever one of them is changed.
    useSettingStore()
      .getSetting(true)
      .catch(() => {})
  }

  const deleteItem = () =>
    submit(async () => {
      await $confirmNew({ title: '确定删除当前账号，删除后将不可恢复?', titleAlign: 'center' })
      await $api.call('/account/delete/', { id })
      $toast('删除成功')
      back()
    })

  return {
    isAdmin,
    isEdit,
    canSave,
    form,
    account,
    role: computed(() => ACCOUNT_TYPE_MAP[form.type]?.name),
    hasAllShops,
    shopText,
    onSelector,
    shopSelect,
    isSending,
    save,
    deleteItem,
  }
}
