import type { RouteLocationRaw } from 'vue-router'
import { sendButtons } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'

type Id = number | string

/** A print zone or a print plan. */
export interface PrintGroup {
  id: Id
  name?: string
  title?: string
  /** How many goods it holds. */
  num?: Id
  goods_num?: Id
}

/** Leads to where the groups are managed. */
export interface GroupLink {
  text: string
  to: RouteLocationRaw
}

export const groupName = ({ name, title }: PrintGroup) => name || title || ''
export const groupText = (group: PrintGroup) => `${groupName(group)} ${Number(group.num) || ''}`.trim()

interface Choice {
  title: string
  groups: PrintGroup[]
  /** Offered where there is no group yet. */
  manage: GroupLink
  /** A refusal leaves the sheet open. */
  save: (id?: Id) => Promise<unknown>
}

/** Lets the user choose one group, the first until then. Rejects when the sheet is left. */
export const chooseGroup = ({ title, groups, manage, save }: Choice) =>
  openSheet<unknown>((sheet) => {
    let chosen = groups[0]?.id
    const { buttons, beforeClose } = sendButtons(sheet, () => save(chosen), '保存')
    return {
      title,
      component: () => import('./GroupChoice.vue'),
      options: { groups, value: chosen, manage, buttons: buttons.slice(1) },
      events: { change: (id: Id) => void (chosen = id) },
      showFooter: true,
      beforeClose,
      zIndex: level.drawer,
    }
  })
