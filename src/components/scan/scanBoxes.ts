import { $api } from '@/api'
import { useDevices } from '@/components/printer/tiles/useDevices'
import { useInitStore } from '@/store/modules/init'
import type { ScanBox } from '@/types/hardware'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { underMask } from '@/utils/toast'

/** The merchant whose boxes are meant, as the service wants to be told. */
export const ownMerchant = () => ({ merchant_id: useInitStore().account.merchant_id ?? '' })

/** The merchant's scan boxes. `onLoad` runs each time they come from the service. */
export const useScanBoxes = (onLoad = () => {}) =>
  useDevices(async () => {
    const { data } = await $api.call<ScanBox[]>('/hardware/boxList/', ownMerchant())
    onLoad()
    return listOf(data)
  })

/** Asks first. Answers with the boxes that are left, or false when none was deleted. */
export async function deleteBox(id: ScanBox['id']) {
  await $confirmNew({ title: '是否删除此盒子？', titleAlign: 'center' })
  const { data } = await underMask(() => $api.call<ScanBox[] | false>('/hardware/boxDel/', { id }))
  return data
}
