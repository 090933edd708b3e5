/*
 * Checks the pure functions behind the registration form with small templates and records: which
 * field is reported as missing, which sections are shown, and how a record is turned into request
 * fields. Nothing is mounted or mocked.
 */
import { expect, test } from 'vitest'
import { findFault, licenceOf, sectionsOf, submitFields } from './registration'

const name = { type: 'input', field: 'name', label: '店名' }
const kind = { type: 'select', field: 'kind', label: '类型' }
const picture = { type: 'upload', field: 'attachments', label: '执照' }

// `hidden` counts as a number or as text, on a field as well as on its group. The group with
// `type` and `field` is still no field, because its `form_tpl` isn't empty.
test.each([
  ['the tick comes first', {}, [name], '请勾选已阅读并同意协议'],
  ['flat fields', { is_agree: true, name: '店' }, [name, kind], '请选择类型'],
  ['0 is nothing', { is_agree: true, name: 0 }, [name], '请填写店名'],
  ['the text "0" is something', { is_agree: true, name: '0' }, [name], undefined],
  [
    'hidden ones',
    { is_agree: true },
    [
      { ...name, hidden: '1' },
      { hidden: 1, form_tpl: [kind] },
    ],
    undefined,
  ],
  [
    'groups',
    { is_agree: true },
    [{ type: 'group', field: 'shop', form_tpl: [{ ...name, hidden: 1 }, kind] }],
    '请选择类型',
  ],
  ['a single field', { is_agree: true, attachments: [] }, [{ form_tpl: picture }], '请上传执照'],
])('what is missing: %s', (_case, record, template, fault) => {
  expect(findFault(record, template)).toBe(fault)
})

test('the form shows what is not hidden, in its groups', () => {
  expect(sectionsOf([name, { ...kind, hidden: 1 }])).toEqual([{ fields: [name] }])
  const groups = [
    { label: '门店', form_tpl: [name, { ...kind, hidden: '1' }] },
    { label: '其他', hidden: 1, form_tpl: [kind] },
    { label: '营业执照', form_tpl: picture },
  ]
  // The licence group keeps its heading but has no fields, since its `form_tpl` is a single object
  // and not a list.
  expect(sectionsOf(groups)).toEqual([
    { label: '门店', fields: [name] },
    { label: '营业执照', fields: [] },
  ])
})

test('records travel as JSON, nothing as an empty text', () => {
  const attachments = [{ business_license: 'a.jpg' }]
  const record = { name: undefined, categorys: { 1: '蛋糕' }, attachments, is_agree: true }
  expect(submitFields(record)).toEqual({
    name: '',
    categorys: '{"1":"蛋糕"}',
    attachments: '[{"business_license":"a.jpg"}]',
    is_agree: true,
  })
  // The licence may come as a list, a single record, an empty list or not at all.
  const licences = [{ attachments }, { attachments: attachments[0] }, { attachments: [] }, {}].map(licenceOf)
  expect(licences).toEqual(['a.jpg', 'a.jpg', '', ''])
})
