import { askOption } from '@/components/rider/askOption'
import { useMakeStore } from '@/store/modules/make'
import type { MakerLevel, MakerStaff } from '@/types/make'
import { $toast } from '@/utils/toast'

/** Moves a member of the staff to the level that the user chooses. Resolves once it is done. */
export async function changeLevel({ account_id, level_id }: MakerStaff, levels: MakerLevel[]) {
  const title = '更改等级'
  const value = Number(level_id) ? level_id : undefined
  await askOption({ title, options: levels, value }, (chosen) =>
    useMakeStore().makeChangeLevel({ account_id, level_id: chosen }),
  )
  $toast(`${title}设置成功`)
}
