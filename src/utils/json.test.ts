/*
 * Checks that null fields become undefined without losing their keys, so that `writeJson` can
 * restore the text.
 */
import { expect, it } from 'vitest'
import { writeJson } from './data'
import { readJson } from './json'

it('gives no value for null, but keeps its key and the places of lists, and writes it back as it came', () => {
  const text = '{"phone":null,"extra":[null,{"tip":null}],"name":"张"}'
  const order = readJson<{ phone?: string; extra: unknown[] }>(text)

  // `toStrictEqual` tells a key with undefined from a missing key, which `toEqual` does not.
  expect(order).toStrictEqual({ phone: undefined, extra: [null, { tip: undefined }], name: '张' })
  expect(Object.assign({ phone: '138' }, order).phone).toBeUndefined()
  expect(writeJson(order)).toBe(text)
})

it('reads what has come as a record already', () => {
  expect(readJson({ data: { msg: null } })).toStrictEqual({ data: { msg: undefined } })
})
