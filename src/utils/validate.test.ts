/*
 * Sends each row through validateForm and expects the answer and the toast to be the same text, or
 * both undefined where a row names no fault.
 */
import { beforeEach, expect, test } from 'vitest'
import { $toast, toast } from './toast'
import { validateForm, type FormField } from './validate'

// A toast left by the row before would fail a row that expects none.
beforeEach(() => $toast.close())

// The number 0 counts as empty, but '0.00' reaches the amount rule. Blanks are removed after the
// check for empty values, so two blanks pass without a key.
test.each<[FormField, string?]>([
  [{ value: '' }, '名称不能为空'],
  [{ value: 0, key: 'amount' }, '名称不能为空'],
  [{ value: '0.00', key: 'amount' }, '名称不能为0'],
  [{ value: '0.01', key: 'amount' }],
  [{ value: '  ' }],
  [{ value: '  ', key: 'phone' }, '名称格式不正确'],
  [{ value: '+86 138-0000', key: 'tel' }],
  [{ value: '12345', key: 'password' }, '密码格式不正确(6-20的字母或数字或符号)'],
  [{ value: 'a b c d e f "', key: 'password' }],
  [{ value: 'x'.repeat(21), key: 'password' }, '密码格式不正确(6-20的字母或数字或符号)'],
  [{ value: 'li.ming@shop.com.cn', key: 'mail' }],
  [{ value: 'li..ming@shop.cn', key: 'email' }, '名称格式不正确'],
  [{ value: '11010519901031002x', key: 'idCard' }],
  [{ value: '110105199013310021', key: 'id_card' }, '名称格式不正确'],
  [{ value: 'a'.repeat(18), key: 'company_tax_no' }],
  [{ value: 'a'.repeat(16), key: 'company_tax_no' }, '名称格式不正确!'],
  [{ value: '6222-02', key: 'bank_no' }, '名称格式不正确'],
  [{ value: '十个字符十个字符十个', _maxlength: 10 }],
  [{ value: 'x'.repeat(11), _maxlength: 10 }, '名称长度超过最大限度,最大长度10个字符'],
  [{ value: 'x', _minlength: 2 }, '名称长度不得小于2个字符'],
  // Some forms pass the entered value as `key`.
  [{ value: 'constructor', key: 'constructor' }],
])('%j', (field, fault) => {
  expect(validateForm({ title: '名称', ...field })).toBe(fault)
  expect(toast.value?.text).toBe(fault)
})
