import RadioGroup from '@/components/rider/RadioGroup.vue'
import { sendButtons } from '@/composables/sendButtons'
import { useMakeStore } from '@/store/modules/make'
import { level } from '@/styles/tokens'
import type { MakerLevel, MakerStaff } from '@/types/make'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Moves a member of the staff to the level that the user chooses. Resolves once it is done. */
export async function changeLevel({ account_id, level_id }: MakerStaff, levels: MakerLevel[]) {
  const title = '更改等级'
  await openSheet((sheet) => {
    // Without a tap the level that is marked counts: a request without any might take it away.
    let chosen = Number(level_id) ? level_id : undefined
    const send = () => useMakeStore().makeChangeLevel({ account_id, level_id: chosen })
    const { buttons, beforeClose } = sendButtons(sheet, send)
    return {
      title,
      component: RadioGroup,
      options: { popData: { options: levels, popVal: level_id }, buttons },
      events: { select: ({ id }: MakerLevel) => void (chosen = id) },
      showFooter: true,
      beforeClose,
      zIndex: level.sheet,
    }
  })
  $toast(`${title}设置成功`)
}
