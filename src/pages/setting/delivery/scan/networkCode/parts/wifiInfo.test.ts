import { expect, test } from 'vitest'
import { wifiInfo } from './wifiInfo'

test.each([
  ['abc', 'a b', '{"ssid":"616263","pwd":"a b","type":0,"event":"wifi_config"}'],
  ['ab中c', '"\\', '{"ssid":"6162-E4B8AD-63","pwd":"\\"\\\\","type":1,"event":"wifi_config"}'],
  // Only Chinese characters count.
  ['かな', 'x', '{"ssid":"E3818BE381AA","pwd":"x","type":0,"event":"wifi_config"}'],
  [undefined, 'x', '{"ssid":"","pwd":"x","type":0,"event":"wifi_config"}'],
])('a box reads the network %s as it expects it', (name, password, code) => {
  expect(wifiInfo(name, password)).toBe(code)
})
