/*
 * Pins down the exact text built for a scan box, with its field order and escapes, and the hex
 * form of the network name.
 */
import { expect, test } from 'vitest'
import { toHex, wifiInfo } from './wifiInfo'

test.each([
  ['abc', 'a b', '{"ssid":"616263","pwd":"a b","type":0,"event":"wifi_config"}'],
  ['ab中c', '"\\', '{"ssid":"6162-E4B8AD-63","pwd":"\\"\\\\","type":1,"event":"wifi_config"}'],
  // Only Chinese characters set `type` to 1.
  ['かな', 'x', '{"ssid":"E3818BE381AA","pwd":"x","type":0,"event":"wifi_config"}'],
  [undefined, 'x', '{"ssid":"","pwd":"x","type":0,"event":"wifi_config"}'],
])('a box reads the network %s as it expects it', (name, password, code) => {
  expect(wifiInfo(name, password)).toBe(code)
})

// In the last case "é" and the space give E9 and 20, the emoji is one character of four bytes, and
// the tab gives 9 without a leading zero.
test.each([
  ['', ''],
  ['ab中文', '6162-E4B8ADE69687'],
  ['中文ab', 'E4B8ADE69687-6162'],
  ['a中', '61E4B8AD'],
  ['é 😀\t', 'E920-F09F9880-9'],
])('a scan box reads the Wi-Fi name "%s" as %s', (name, code) => {
  expect(toHex(name)).toBe(code)
})
