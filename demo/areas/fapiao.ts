/*
 * Answers the client's invoice calls under `/fapiao/`. Each route is registered through `post`,
 * which checks the account's wallet right, and those that go through `postFor` must also name the
 * right module. The handlers take the merchant's invoices from `rules` and leave all changes of an
 * invoice to it. `rowOf`, `detailOf` and `draftOf` then turn the stored records, with their
 * amounts and times, into the texts that the list, the detail view and the form show.
 */
import { INVOICE_TYPE_ELECTRONIC_PLAIN } from '@/lib/const/invoice'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import * as rules from '../invoices'
import { found, pageOf, refuse } from '../reply'
import {
  type DemoInvoice,
  invoiceReasons,
  noDetails,
  paperKind,
  seedKinds,
  titleTypes,
} from '../seed/invoices'
import { area, type Call } from '../service'
import { stamp } from '../time'
import { dayOf, yuan } from '../wallets'
import type { Merchant } from '../world'

/**
 * Texts for the status codes of a `DemoInvoice`. A new code needs an entry here, or its rows in
 * the list get no `status_tag`.
 */
const statusTags: Record<number, string> = {
  0: '申请中',
  10: '已开票',
  30: '开票失败',
  70: '已撤销',
  90: '作废中',
  95: '作废失败',
  99: '已作废',
}

/** In the list `status` is a text, elsewhere a number. */
const rowOf = (invoice: DemoInvoice): InvoiceRecord => ({
  id: invoice.id,
  ctime: stamp(invoice.ctime),
  status: String(invoice.status),
  status_tag: statusTags[invoice.status],
  service_name: '聚合配送',
  type: invoice.type,
  amount: yuan(invoice.amount),
  option: rules.optionsOf(invoice),
  fail_msg: invoice.fail_msg ?? '',
  reason: invoice.reason ?? '',
})

/**
 * The fields renamed with an underscore are taken out so that `own` doesn't carry them into the
 * answer. `status` passes through `own` unchanged and so stays a number.
 */
const detailOf = ({
  from,
  to,
  ctime: _ctime,
  isFinal,
  fail_msg: _failure,
  reason: _reason,
  ...own
}: DemoInvoice) => ({
  ...own,
  amount: yuan(own.amount),
  start_date: dayOf({ time: from }),
  end_date: dayOf({ time: to }),
  is_repeal: isFinal ? '1' : '0',
})

/** The form for a new invoice, filled in with the company details of the last one. */
function draftOf(merchant: Merchant) {
  // `find` skips invoices whose `title_type` is 0. With no match `last` is undefined, and the
  // draft falls back to 0 and to the values in `noDetails`.
  const last = rules.invoicesOf(merchant).find(({ title_type }) => title_type)
  const { from, to } = rules.openForInvoices(merchant)
  // The keys of `noDetails` decide which company fields the draft copies, so a field added there
  // is filled in here without further changes.
  const details = Object.keys(noDetails) as (keyof typeof noDetails)[]
  return {
    type: INVOICE_TYPE_ELECTRONIC_PLAIN,
    title_type: last?.title_type ?? 0,
    amount: '',
    start_date: dayOf({ time: from }),
    end_date: dayOf({ time: to }),
    ...Object.fromEntries(details.map((field) => [field, last?.[field] ?? noDetails[field]])),
  }
}

/** Invoices for what was spent on couriers who were booked through the service. */
export default area(({ main }) => {
  // The right is checked before `answer` runs, so a refused call has changed nothing.
  const post = (path: string, answer: (call: Call) => unknown) =>
    main.post(`/fapiao/${path}/`, (call) => {
      // Staff who may not recharge the wallet may not handle its invoices either.
      if (!call.account.other_access?.wallet_juhe_recharge) throw refuse('您没有该操作的权限')
      return answer(call)
    })
  const postFor = (path: string, answer: (call: Call) => unknown) =>
    post(path, (call) => {
      // A call without `module` is refused as well.
      if (call.fields.module !== 'juhe') throw refuse('开票业务不存在')
      return answer(call)
    })

  post('getConfig', ({ fields, merchant }): InvoiceConfig => {
    // Narrows the text from the client to one of four names, which `invoiceReasons` can then be
    // indexed with.
    const operation = found(
      ['open', 'repeal', 'detail', 'resend'].find((each) => each === fields.type),
      '操作不存在',
    )
    // Paper invoices are offered for the other three operations but not for `open`. The spread
    // below builds a new list, so the merchant's own `kinds` doesn't grow with each call.
    const kinds = merchant.part(seedKinds)
    return {
      types: operation === 'open' ? kinds : [...kinds, paperKind],
      title_types: titleTypes,
      // Like the real service, sends an empty record as an empty list.
      reason: invoiceReasons[operation] ?? [],
    }
  })

  postFor('getlist', ({ fields, merchant }) => pageOf(rules.invoicesOf(merchant).map(rowOf), fields))
  postFor('getDetail', ({ fields, merchant }) => detailOf(rules.invoiceOf(merchant, fields)))
  // A missing `invoice_id` and the text "0" both count as no invoice and give a draft. The totals
  // come after the spread and describe the merchant, not the invoice.
  postFor('getSubmitTplData', ({ fields, merchant }) => ({
    ...(Number(fields.invoice_id) ? detailOf(rules.invoiceOf(merchant, fields)) : draftOf(merchant)),
    able_total_amount: yuan(rules.openForInvoices(merchant).amount),
    repeal_total_num: rules.VOID_CHANCES,
    repeal_leave_num: rules.voidChancesLeft(merchant),
  }))
  postFor('submit', ({ fields, merchant }) => rules.applyForInvoice(merchant, fields))

  // This and the routes below use `post`, so they work without `module`. The invoice is looked up
  // for the calling merchant before the rule gets it.
  post('retract', ({ fields, merchant }) => rules.withdrawApplication(rules.invoiceOf(merchant, fields)))
  post('repeal', ({ fields, merchant }) =>
    rules.requestVoid(merchant, rules.invoiceOf(merchant, fields), fields),
  )
  post('cancelRepeal', ({ fields, merchant }) => rules.withdrawVoidRequest(rules.invoiceOf(merchant, fields)))
  post('resend', ({ fields, merchant }) => rules.resendInvoice(rules.invoiceOf(merchant, fields), fields))
})
