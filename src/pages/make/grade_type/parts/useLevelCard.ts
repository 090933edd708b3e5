import { computed, reactive, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { ownChanges } from '@/composables/ownChanges'
import { pickMany } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { Load } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useMakeStore } from '@/store/modules/make'
import type { MakerLevel, MakerStaff } from '@/types/make'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew, askEither } from '@/utils/dialog'
import { onThisPage, whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { levelFields, readLevel } from './fields'

interface Card {
  /** Missing on the card for a new level. */
  level?: MakerLevel
  isEditing: Ref<boolean>
  staff: Load<MakerStaff[]>
}

/**
 * State of a level's card. `renew` reloads the list, which replaces the card unless it is being edited. Who has left the
 * page meanwhile finds the list loaded anew on return.
 */
export function useLevelCard({ level, isEditing, staff }: Card, renew: () => void) {
  const router = useRouter()
  const { makeGetLevelList, makeAddLevel, makeUpdateLevel, makeDeleteLevel } = useMakeStore()
  const { submit } = useSubmit()

  const form = reactive(readLevel(level))
  const changes = ownChanges(() => form)
  changes.begin(form)
  /** Staff can be linked while editing. If there are none yet, the row always leads to adding some. */
  const canLink = computed(() => isEditing.value || staff.data?.length === 0)

  async function linkStaff() {
    // Staff may have been added since the list was loaded.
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
    // The card may not be in edit mode: without staff, this choice is offered at any time.
    isEditing.value = true
  }

  function ready() {
    if (!form.members.length) throw { message: '请选择关联员工' } satisfies Failure
    return levelFields(form)
  }

  /** What the user hasn't changed is sent as it is by now: a colleague may have changed it. */
  async function update(level_id: MakerLevel['id']) {
    const now = listOf((await makeGetLevelList()).data).find(({ id }) => id === level_id)
    if (!now) throw { message: '等级不存在' } satisfies Failure
    changes.takeNews(readLevel(now))
    const fields = ready()
    await changes.save(() => makeUpdateLevel({ ...fields, level_id }))
  }

  const save = () =>
    submit(async () => {
      const fields = ready()
      const isHere = onThisPage()
      if (level) await underMask(() => update(level.id))
      else await sendOrWarn(() => underMask(() => makeAddLevel(fields)), '等级列表')
      $toast(level ? '编辑成功' : '添加成功')
      // Leave edit mode first: if the list can't be reloaded, the level must not be added twice.
      isEditing.value = false
      if (isHere()) renew()
    })

  const remove = ({ id, disable_del }: MakerLevel) =>
    submit(async () => {
      if (Number(disable_del) > 0) return $toast('不能删除此等级')
      await $confirmNew({ title: '确认删除该等级吗？' })
      const isHere = onThisPage()
      await underMask(() => makeDeleteLevel({ level_id: id }))
      $toast('删除成功')
      if (isHere()) renew()
    })

  return { form, canLink, linkStaff, save, remove }
}
