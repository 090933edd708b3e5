import { askOption } from '@/components/rider/askOption'
import { useMakeStore } from '@/store/modules/make'
import type { MakerLevel, MakerStaff } from '@/types/make'
import { $toast } from '@/utils/toast'

/** Moves a member of the staff to the level that the user chooses. */
export function changeLevel({ account_id, level_id }: MakerStaff, levels: MakerLevel[]) {
  const title = '更改等级'
  const value = Number(level_id) ? level_id : undefined
  return askOption({ title, options: levels, value }, async (chosen) => {
    await useMakeStore().makeChangeLevel({ account_id, level_id: chosen })
    $toast(`${title}设置成功`)
  })
}
