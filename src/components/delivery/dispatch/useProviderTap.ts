import { shallowRef } from 'vue'
import type { DispatchEntry, DispatchGroup, DispatchNotice } from '@/types/delivery'
import { $confirmNew } from '@/utils/dialog'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { ACCOUNT_EMPTY } from './quotes'
import type { DispatchStyle } from './style'
import type { ProviderAccounts } from './useProviderAccounts'
import type { Providers } from './useProviders'

const clicks: Record<string, string> = {
  other: 'HandOtherDelivery',
  picker: 'HandSelfPicker',
  oneself: 'HandSelfDelivery',
}

const finishHint = '发单后，点击“配送完成”功能将回传实时位置，请确保点击时所在位置为收货地址区域'

interface Inputs {
  style: DispatchStyle
  providers: Providers
  accounts: ProviderAccounts
  openAppoint: (entry: DispatchEntry) => void
  notice: () => DispatchNotice
  click: (module: string) => void
}

/** What a tap on a courier company does: it ticks the company, or says why it can't be called. */
export function useProviderTap({ style, providers, accounts, openAppoint, notice, click }: Inputs) {
  /** The entry whose explanation is shown. */
  const hinted = shallowRef<DispatchEntry>()

  function showHint(entry: DispatchEntry) {
    const isClosed = (service.getOpenTips() as Record<string, unknown>)[`${entry.tag}TipClosed`]
    // In the popup, the form for other couriers (其他配送) already shows this explanation.
    const tags = style.mode ? ['oneself'] : ['oneself', 'other']
    const hasHint = tags.includes(entry.tag) && entry.tips?.content
    hinted.value = hasHint && !isClosed ? entry : undefined
  }

  /** Closes the explanation. It is never shown again on this phone. */
  function closeHint() {
    const { tag } = hinted.value!
    service.setOpenTips({ ...service.getOpenTips(), [`${tag}TipClosed`]: true })
    hinted.value = undefined
  }

  /** Tells the user why the entry has no price or can't be called; false if there is nothing to tell. */
  function explain(entry: DispatchEntry) {
    const { code, error_tips, status, name, message, amount, is_checked } = entry
    if (Number(code) === ACCOUNT_EMPTY) accounts.noSufficientBalance(entry)
    else if (!style.mode && status === 'delivery') $toast(`当前订单已发${name}，请耐心等待骑手抢单`)
    else if (code && error_tips) {
      const texts = { title: '计价错误', message: error_tips, confirmBtnText: '我知道了' }
      void $confirmNew({ type: 'alert', confirmBtnType: 'default', ...texts })
    } else if (amount === undefined && message && !is_checked) $toast(message)
    else return false
    return true
  }

  /** Whether the entry can't be called as it is. Then the user is told why, or led to the page for binding it. */
  function isHindered(entry: DispatchEntry) {
    if (Number(entry.type) === 999) accounts.bindLogistic(entry.url)
    else if (Number(entry.type) === 4) void accounts.openAccount(entry)
    else return !!entry.asked || explain(entry)
    return true
  }

  function tapProvider(entry: DispatchEntry) {
    const { tag } = entry
    hinted.value = undefined
    // Where several can be ticked, an entry can be unticked even if it can't be called now.
    const isLeaving = providers.isMulti.value && entry.is_checked
    if (!isLeaving && isHindered(entry)) return
    showHint(entry)
    if (style.mode) {
      const isNamed = service.getDeliveryHintConfig().other_appoint_form
      if (tag === 'other' && Number(entry.is_appoint) === 1 && !isNamed) openAppoint(entry)
      if (['picker', 'oneself'].includes(tag)) notice().title = finishHint
    }
    providers.tick(entry)
    if (clicks[tag]) click(clicks[tag])
    click('DeliveryChooseLogistic')
  }

  function tapGroup(group: DispatchGroup) {
    providers.tickGroup(group)
    click('DeliveryChooseLogistic')
  }

  return { hinted, closeHint, tapProvider, tapGroup }
}
