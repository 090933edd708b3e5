import { Config } from '@/config'
import { clickIds, editIds, pageIds, viewIds } from '@/lib/const/statistic'
import { platform } from '@/platform'
import { uuid } from './device'
import { service } from './service'
import { sendTelemetry } from './telemetry'

/** One view of a page. Events on the page are reported with its id. */
export interface PageCase {
  page: string
  id: string
}

export interface ModuleEvent {
  /** Component name of the page. */
  page?: string
  pageCase?: PageCase
  module: string
}

export interface ModuleClick extends ModuleEvent {
  onoffkey?: string | number
  qvr_notice?: string | number
  qvr_notice_type?: string
  time_interval?: string | number
}

/** An order placed or paid. */
export interface OrderEvent extends ModuleEvent {
  orderId: string
}

const client = { qy_client_type: 'APP' }
/** The account at the app's start. Reports name it until the next start, even after another login. */
const uid = service.getAccountInfo().id ?? 0

/** Reports for the usage statistics. Nobody waits for them. */
export const Statistic = {
  eventTrig(event: string, fields: Record<string, string | number>) {
    platform.runtime.track(event, {
      version: Config.innerVersion,
      merchant_id: service.getMerchantInfo().id ?? 0,
      account_id: service.getAccountInfo().id ?? 0,
      cid: platform.push.clientId,
      ...fields,
    })
  },

  /** Reports that a page was opened. Answers undefined for a page without a number in `pageIds`. */
  PV(page = ''): PageCase | undefined {
    if (!(page in pageIds)) return undefined
    const pageCase = { page, id: uuid() }
    sendTelemetry('pageView', { uid, event: pageIds[page], case: pageCase.id, page, custom: client })
    return pageCase
  },

  MC({
    module,
    onoffkey = '',
    qvr_notice = '',
    qvr_notice_type = '',
    time_interval = '',
    ...from
  }: ModuleClick) {
    if (!(module in clickIds)) return
    const custom = { ...client, onoffkey, qvr_notice, qvr_notice_type, time_interval }
    reportModule('moduleClick', { event: clickIds[module] }, { module, ...from }, custom)
  },

  MV({ module, custom, ...from }: ModuleEvent & { custom?: Record<string, string> }) {
    if (!(module in viewIds)) return
    reportModule('moduleView', { event: viewIds[module] }, { module, ...from }, { ...client, ...custom })
  },

  ME({ module, ...from }: ModuleEvent) {
    if (module in editIds) reportModule('moduleEdit', { event: editIds[module] }, { module, ...from })
  },

  BO: ({ orderId, ...from }: OrderEvent) => reportModule('order', { orderId }, from),
  BP: ({ orderId, ...from }: OrderEvent) => reportModule('pay', { orderId }, from),
}

function reportModule(
  kind: string,
  what: { event?: string; orderId?: string },
  { page = '', pageCase, module }: ModuleEvent,
  custom: Record<string, unknown> = client,
) {
  const view = pageCase ?? Statistic.PV(page)
  if (view) sendTelemetry(kind, { uid, ...what, case: view.id, page, module, custom })
}
