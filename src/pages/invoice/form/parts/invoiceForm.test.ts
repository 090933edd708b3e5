/*
 * Checks the functions behind the invoice form: cleaning and limiting a typed amount, choosing the
 * header type, deciding which fields are asked for, filling in the loaded record, and wording the
 * period and the summary. The `config` below serves the header type cases; the other tests bring
 * their own input.
 */
import { expect, test } from 'vitest'
import type { InvoiceConfig } from '@/types/invoice'
import * as form from './invoiceForm'

const title_types = [
  { title: '个人', value: 0 },
  { title: '公司', value: 1 },
]
/**
 * Numbers and strings are mixed here because kindOf and filterTitleTypes compare values as
 * strings: kind '1' and kind 1 must find the same entry.
 */
const config: InvoiceConfig = {
  title_types,
  types: [
    { title: '普票', value: 0, allow_title_types: ['0', '1'] },
    { title: '专票', value: '1', allow_title_types: ['1'] },
    { title: '纸票', value: 2, allow_title_types: '' as never },
  ],
}

// The match must begin with a digit, so '.5' gives '5'. Further decimals are cut, not rounded:
// '12.345' gives '12.34'. The dot of '12.' stays here and is removed by `apply` before sending.
test.each([
  ['12.345', '12.34'],
  ['12.', '12.'],
  ['12。', '12.'],
  ['.5', '5'],
  ['1.2.3', '1.2'],
  ['abc12', '12'],
  ['元', ''],
])('typed as an amount, %s reads %s', (typed, amount) => {
  expect(form.typedAmount(typed)).toBe(amount)
})

// The second limit is checked against what the first has left: '99999' is cut to '10000', which
// still exceeds 300.50, so the second amount and message replace the first.
test.each([
  ['9999.99', '10000', '20000', '9999.99', ''],
  ['10001', '10000', '20000', '10000', '单张开票最大金额10000元'],
  ['500', '10000', 300, '300', '可开票总额度为300元'],
  // Above both limits the smaller one counts.
  ['99999', '10000', '300.50', '300.50', '可开票总额度为300.50元'],
  ['1', '10000', 0, '', '可开票总额度为0元'],
  ['', '10000', 0, '', ''],
])('of %s with limits of %s and %s is left %s', (typed, maxValue, maxAmount, amount, fault) => {
  expect(form.limitAmount(typed, maxValue, maxAmount)).toEqual({ amount, fault })
})

test('a refund that leaves less than nothing leaves nothing to invoice', () => {
  // An undefined total is NaN in the comparison and becomes 0 through the fallback. '12.30' is
  // returned as the text it was, with its last zero.
  const totals = ['-3.50', undefined, '', '12.30'].map((able_total_amount) =>
    form.openTotal({ able_total_amount }),
  )
  expect(totals).toEqual([0, 0, 0, '12.30'])
})

// A loaded type is kept if the kind allows it. Kind '1' allows only 1, so a loaded 0 gives way to
// it. A missing kind counts as 0.
test.each([
  [0, '1', 1],
  ['0', 0, 0],
  ['1', 0, 1],
  [2, 1, ''],
  // The service no longer offers kind 3, so every 抬头类型 is allowed.
  [3, 1, 1],
  [undefined, null, 0],
])('for kind %s the loaded header type %s becomes %s', (type, loaded, titleType) => {
  expect(form.titleTypeFor(config, type, loaded)).toBe(titleType)
})

test('each kind asks for its own details', () => {
  const asked = (type?: number | string, title_type?: number) =>
    Object.keys(form.formTpl).filter((field) => form.isAsked(field, { type, title_type }))
  expect(asked(0, 0)).toEqual(['amount', 'title', 'email', 'reason'])
  expect(asked('0', 1)).toEqual(['amount', 'title', 'company_tax_no', 'email', 'reason'])
  expect(asked(1, 1)).toEqual(Object.keys(form.formTpl))
  expect(asked(2, 1)).toEqual([])
  // An inherited name must not count as a field: without the Object.hasOwn check, its missing
  // `kinds` would make isAsked throw.
  expect(form.isAsked('constructor', { type: 0, title_type: 0 })).toBe(false)
})

test('what is empty goes back as an empty text, all else as it came and in its order', () => {
  // Overwriting `module` keeps its place in the order, while fields that the record lacks are
  // appended at the end.
  const filled = form.fillForm({ email: undefined, own: 0, amount: '1.50', module: 'other' })
  expect(Object.entries(filled)).toEqual([
    ['email', ''],
    ['own', 0],
    ['amount', '1.50'],
    ['module', 'juhe'],
    ['receiver_name', ''],
    ['phone', ''],
    ['receiver_address', ''],
    ['title', ''],
  ])
})

test.each([0, '0', '0.00', '', null, undefined])('an amount of %j leaves the field empty', (amount) => {
  expect(form.fillForm({ amount: amount as never }).amount).toBe('')
})

test.each([
  ['2026-5-1', '2026-05-31', '05/01 - 05/31'],
  ['2026-05-31', '2026-05-31', '05/31'],
  ['', '2026-05-31', ' - 05/31'],
])('the days from %s to %s read %s', (start_date, end_date, text) => {
  expect(form.periodText({ start_date, end_date })).toBe(text)
})

test('the summary names every tax number that is sent, also with an invoice to a person', () => {
  const rows = (type: number, company_tax_no: string, title_type = 1) =>
    form.summaryOf({ type, title_type, amount: '5', company_tax_no }).map(({ label }) => label)
  // Kind 0 leaves the tax number out when it is empty; kind 1 lists it regardless.
  expect(rows(0, '')).toEqual(['发票类型:', '开票金额:', '接收邮箱:', '抬头:'])
  for (const titleType of [0, 1]) expect(rows(0, '9131', titleType)).toContain('税号:')
  expect(rows(1, '')).toContain('公司税号：')
})
