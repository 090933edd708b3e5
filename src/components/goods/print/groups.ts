import type { RouteLocationRaw } from 'vue-router'
import { sendButtons } from '@/composables/sendButtons'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'

type Id = number | string

/**
 * A group of goods for printing. A print zone (分区) is a place in the shop such as a fridge: tickets by zone help
 * pickers. The goods of a print plan (分单) get a ticket of their own, for example for the grill.
 */
export interface PrintGroup {
  id: Id
  name?: string
  title?: string
  /** How many goods the group holds: the service sends one of these two fields. */
  num?: Id
  goods_num?: Id
}

/** Link to the page that manages the groups. */
export interface GroupLink {
  text: string
  to: RouteLocationRaw
}

export const groupName = ({ name, title }: PrintGroup) => name || title || ''
export const groupText = (group: PrintGroup) => `${groupName(group)} ${Number(group.num) || ''}`.trim()

interface Choice {
  title: string
  groups: PrintGroup[]
  /** Link that is shown if there is no group yet. */
  manage: GroupLink
  /** Saves the chosen group. If the service refuses, the sheet stays open. */
  save: (id?: Id) => Promise<unknown>
}

/** Asks the user for a group. At the start the first one is selected. Rejects if the sheet is closed. */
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
