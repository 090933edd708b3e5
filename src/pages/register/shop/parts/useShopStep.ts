/*
 * Collects the shop in one form and sends it, then stores the shop from the reply for the steps
 * that follow. The name and number start from the input of the page, the place comes from the map
 * and the category from a picker, whose options are in the register store. Saving checks the place
 * and the category first, so a request always carries both.
 */
import { computed, onUnmounted, reactive } from 'vue'
import { useRouter } from 'vue-router'
import { useMapAddress } from '@/components/map/useMapAddress'
import { useMap } from '@/composables/map/useMap'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { openGridSelector } from '@/composables/pickers'
import { judgeBrand, usePermission } from '@/composables/usePermission'
import { useSubmit } from '@/composables/useSubmit'
import { useRegisterStore } from '@/store/modules/register'
import type { MapPlace } from '@/types/map'
import { loginDevice } from '@/utils/device'
import { onThisPage, whileHere } from '@/utils/layers'
import { endPopups } from '@/utils/popup'
import { service } from '@/utils/service'
import { $toast, underMask } from '@/utils/toast'
import { useRegisterStep } from '../../parts/useRegisterStep'

/** The second step of the sign-up: the shop from which couriers collect. */
export function useShopStep() {
  const router = useRouter()
  const register = useRegisterStore()
  const { merchant_name = '', mobile = '' } = usePageInput<{ merchant_name: string; mobile: string }>().value
  const { report, contact } = useRegisterStep('registerShop')
  const { isBaidu, mapFields, pointOf } = useMap()
  const { mapAddressSelector } = useMapAddress()
  const { premissionCheck } = usePermission()
  const { isSending, submit } = useSubmit()

  const form = reactive({
    merchant_name,
    category: '',
    category_name: '',
    province: '',
    city: '',
    longitude: '' as number | '',
    latitude: '' as number | '',
    gcj02_longitude: '' as number | '',
    gcj02_latitude: '' as number | '',
    map_address: '',
    address: '',
    mobile,
  })
  // The last place chosen, handed back to the selector when it opens again. It is empty until the
  // first choice.
  let place: Partial<MapPlace> = {}
  // The map has a link to a help page, for which this page closes. On return the map would still be open, but not the
  // form that waits for its answer, so all popups are closed too.
  onUnmounted(() => endPopups())

  async function chooseAddress() {
    report('__address_select')
    // The selector is opened without waiting, so that the permission check can run beside it. The
    // answer is awaited after that.
    const choice = mapAddressSelector({ address: place })
    if (judgeBrand() === 'huawei') void premissionCheck('ACCESS_FINE_LOCATION')
    place = await choice
    report('__address_selected')
    const { name = '', longitude = 0, latitude = 0, province = '', city = '' } = place
    // The map in use decides which pair of fields is filled: longitude and latitude on a map of
    // baidu, the two gcj02 fields on one of gaode. The other pair stays empty.
    const { longitude: lng, latitude: lat } = mapFields.value
    Object.assign(form, { [lng]: longitude, [lat]: latitude, map_address: name, province, city })
  }

  // Turns { kafei: '咖啡饮品' } into [{ name: '咖啡饮品', value: 'kafei' }], and follows the store when
  // the categories arrive later.
  const categories = computed(() =>
    Object.entries(register.baseData.categorys ?? {}).map(([value, name]) => ({ name: name || '', value })),
  )

  async function chooseCategory() {
    report('__category_select')
    // The load at the start of the step may have failed, silently, or still be running, so an
    // empty list is loaded here before the picker opens.
    if (!categories.value.length) await whileHere(underMask(register.registerIndex))
    const { value = '', name = '' } = await openGridSelector({
      title: '经营类型',
      option: { name: form.category_name, value: form.category },
      options: categories.value,
    })
    report('__category_selected')
    Object.assign(form, { category: value, category_name: name })
  }

  const save = () =>
    submit(async () => {
      // A name without coordinates is not enough. The detail typed into address is not checked and
      // may be sent empty.
      if (!form.map_address || !pointOf(form)) return $toast('请选择门店地址')
      if (!form.category) return $toast('请选择经营类型')

      const { cid } = loginDevice()
      const isHere = onThisPage()
      try {
        const shop = await underMask(() =>
          register.registerShop({ ...form, use_gcj02: isBaidu.value ? 0 : 1, cid }),
        )
        // Stored before the page changes, because the channel step reads the id during its setup.
        // It is stored even when the user has left.
        service.setRegisterShopInfo(shop)
      } catch (error) {
        report('__register_complete_shop__failed')
        // Only reported here; the error goes on to submit, and the steps of success are skipped.
        throw error
      }
      report('__register_complete_shop__success')
      $toast('门店添加成功')
      // The refer value is more than a note for the statistics: the guard in useLeaveQuestion lets
      // the channel step open without a question only with 'next_step'.
      if (isHere()) await router.replace(pageInput('registerChannel', { refer: 'next_step' }))
    })

  return { form, isSending, contact, chooseAddress, chooseCategory, save }
}
