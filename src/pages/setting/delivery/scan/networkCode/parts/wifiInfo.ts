import { toHex } from '@/utils/data'

/** What a scan box reads from the phone's screen to join a Wi-Fi network, in this very order. */
export const wifiInfo = (name = '', password = '') =>
  JSON.stringify({
    ssid: toHex(name),
    pwd: password,
    type: /[\u4e00-\u9fff]/.test(name) ? 1 : 0,
    event: 'wifi_config',
  })
