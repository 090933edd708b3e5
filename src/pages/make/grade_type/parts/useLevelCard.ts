import { computed, reactive, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { pickMany } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { Load } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useMakeStore } from '@/store/modules/make'
import type { MakerLevel, MakerStaff } from '@/types/make'
import { $confirmNew, askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { levelFields, readLevel } from './fields'

interface Card {
  /** None on the card of a new one. */
  level?: MakerLevel
  isEditing: Ref<boolean>
  staff: Load<MakerStaff[]>
}

/** A level on its card. `renew` reads the list again, which ends a card that isn't being filled in. */
export function useLevelCard({ level, isEditing, staff }: Card, renew: () => void) {
  const router = useRouter()
  const { makeAddLevel, makeUpdateLevel, makeDeleteLevel } = useMakeStore()
  const { submit } = useSubmit()

  const form = reactive(readLevel(level))
  /** Without staff the way to them is open at any time. */
  const canLink = computed(() => isEditing.value || staff.data?.length === 0)

  async function linkStaff() {
    // Somebody may have been added since.
    if (!staff.data?.length) await whileHere(underMask(staff.load))
    if (!staff.data) return
    if (!staff.data.length) {
      const isAdding = await askEither({ title: '暂无员工', confirmBtn: { text: '去添加' } })
      return isAdding && router.push({ name: 'accountList' })
    }
    form.members = await pickMany({
      title: '关联员工',
      options: staff.data,
      value: form.members,
      valueKey: 'account_id',
      titleKey: 'account_name',
      filterKey: 'account_name',
      selectTypeName: '员工',
    })
    // Who has just added the first staff comes from a card that only shows its level.
    isEditing.value = true
  }

  const save = () =>
    submit(async () => {
      if (!form.members.length) return $toast('请选择关联员工')
      const fields = levelFields(form)
      if (level) await underMask(() => makeUpdateLevel({ ...fields, level_id: level.id }))
      else await sendOrWarn(() => underMask(() => makeAddLevel(fields)), '等级列表')
      $toast(level ? '编辑成功' : '添加成功')
      // If the list can't be read again, nothing is added twice.
      isEditing.value = false
      renew()
    })

  const remove = ({ id, disable_del }: MakerLevel) =>
    submit(async () => {
      if (Number(disable_del) > 0) return $toast('不能删除此等级')
      await $confirmNew({ title: '确认删除该等级吗？' })
      await underMask(() => makeDeleteLevel({ level_id: id }))
      $toast('删除成功')
      renew()
    })

  return { form, canLink, linkStaff, save, remove }
}
