/*
 * Checks where a visit to a web page ends and which fields a link may set. Both functions are
 * pure, so nothing is mounted.
 */
import { expect, test } from 'vitest'
import { siteBaseUrl } from '@/config/settings'
import { endMarker, trustedInput } from './endings'

/**
 * Courier markers begin with the host taken from `siteBaseUrl`, so the rows using this rely on the
 * two hosts matching.
 */
const host = location.host

test.each([
  [{ refer: 'register' }, `${siteBaseUrl}/login`],
  [{ channel: 'logistic', logistic_tag: 'dada' }, `https://${host}/logistic/success?x=1`],
  [{ channel: 'logistic', logistic_tag: 'bingex' }, `https://${host}/logistic/bingex`],
  [{ channel: 'logistic', logistic_tag: 'shunfengc' }, 'https://open.example/auth?type=success'],
  [{ channel: 'logistic', logistic_tag: 'uupt' }, `https://${host}/logistic/?id=5`],
  [{ channel: 'logistic', logistic_tag: 'dada', refer: 'account' }, `https://${host}/logistic/?id=5`],
  [{ channel: 'logistic' }, `https://${host}/logistic/?id=5`],
  [{ channel: 'velmora' }, 'https://open.example/storemapsuccess'],
  [{ channel: 'eleme' }, 'https://open.example/back?tag=eleme'],
  [{ channel: 'weidian' }, 'https://open.example/channel/?tag=weidian'],
])('%o ends at %s', (input, address) => {
  // The marker is only a piece of the address: "uupt" has no entry of its own and falls back to
  // "/logistic/?id=", found in "?id=5".
  expect(address).toContain(endMarker(input))
})

test('other visits have no end of their own', () => {
  expect(endMarker({ url: 'https://a.example' })).toBeUndefined()
  expect(endMarker({ channel: 'tiktok' })).toBeUndefined()
})

test('a link can name the address, but neither a text to run nor a binding', () => {
  const query = { url: 'https://a.example', shop_id: '3', html: '<script>', channel: 'eleme', title: 'x' }
  // Passing `query` twice makes every field come from the link, so only the address fields
  // survive.
  expect(trustedInput(query, query)).toEqual({ url: 'https://a.example', shop_id: '3' })
  expect(trustedInput({ html: '<p>', title: 'x' }, {})).toEqual({ html: '<p>', title: 'x' })
})
