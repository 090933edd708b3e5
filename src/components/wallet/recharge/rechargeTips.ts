import { Config } from '@/config'
import type { InstructionGroup } from '@/types/wallet'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import RechargeTips from './RechargeTips.vue'

interface Provider {
  logistic_tag?: string
  logistic_tag_name?: string
}

/** Whether the user no longer wants to see the recharge instructions of this courier company. */
export const hasRechargeTips = ({ logistic_tag = '' }: Provider) =>
  !!logistic_tag && Number(service.getRechargeConfig()[logistic_tag]) === 1

function actionText(name: string, hasApp: boolean) {
  if (hasApp) return `打开${name}APP`
  return Config.device.isIOS ? `下载${name}APP` : '知道了'
}

/**
 * Tells how to recharge an account in the courier company's app, and resolves when the user taps to go there.
 * "不再提示" only closes the sheet; the next recharge then opens the app without these instructions.
 */
export const rechargeTips = (
  { logistic_tag = '', logistic_tag_name: name = '' }: Provider,
  { tips = [], hasApp }: { tips?: InstructionGroup[]; hasApp: boolean },
) =>
  openSheet<void>((sheet) => {
    function silence() {
      // This replaces the courier company stored before: the phone remembers only the last one.
      service.setRechargeConfig({ [logistic_tag]: 1 })
      sheet.close()
    }
    return {
      title: `${escapeText(name)}充值说明`,
      component: RechargeTips,
      options: {
        tips,
        buttons: [
          { text: '不再提示', cb: silence },
          { text: actionText(name, hasApp), class: 'primary', cb: () => sheet.answer() },
        ],
      },
      showFooter: true,
    }
  })
