/*
 * Puts together the fields of a request by its kind and hands it to `http`, which sends it. Plain
 * calls and uploads get the common fields, with the login token only if the full address is on an
 * own host. Signed calls carry the assistant's token and a signature instead.
 */
import { Config } from '@/config'
import { MAKE_APP_KEY, MAKE_SIGN_KEY } from '@/config/settings'
import { uuid } from '@/utils/device'
import { isOwnHost } from '@/utils/link'
import { service } from '@/utils/service'
import { fieldText, fullAddress, http, type Fields, type Query } from './HttpRequest'

/** Sent with every request. The login token and the phone's id go to the service's own hosts only. */
function commonFields(url: string) {
  const v = Config.innerVersion
  if (!isOwnHost(fullAddress(url))) return { v }
  return { token: service.getToken(), uuid: service.getDeviceInfo().uuid ?? '', v }
}

/** Adds the fields that each kind of request must carry. */
export const DAL = {
  call(url = '', params: Query = {}, method = 'post', controller?: AbortController) {
    // The common fields come last, so they overwrite a caller's `v`, and on own hosts its `token`.
    const fields = { ...params, ...commonFields(url) }
    if (method === 'get') return http.request({ url, method, params: fields, controller })
    return http.request({ url, method: method || 'post', data: fields as Fields, controller })
  },

  /** A signed call to the production assistant (制作助手), always a POST. */
  async callSign(url: string, params: object = {}) {
    // Turned into text once, because the signature covers exactly the characters that are sent.
    const data = JSON.stringify(params)
    // The signed text follows the order of these keys. The command is the last part of a path that
    // ends in a slash: `/maker/order_list/` gives `order_list`.
    const signed = {
      app_key: MAKE_APP_KEY,
      command: url.split('/').at(-2) ?? '',
      data,
      timestamp: Math.floor(Date.now() / 1000),
      token: service.getMakeToken().token ?? '',
    }
    const text = Object.entries(signed)
      .map(([name, value]) => `${name}=${value}`)
      .join(',')
    const { sign } = await import('./sign')
    // The command is covered by the signature, but isn't sent as a field.
    const { command: _signedOnly, ...sent } = signed
    return http.request({
      url,
      data: { ...sent, signature: sign(text, MAKE_SIGN_KEY), request_id: uuid() },
      request_mode: 'jwt',
    })
  },

  callUpload(url: string, file: Blob | Blob[], extra: Fields = {}) {
    const form = new FormData()
    if (Array.isArray(file)) file.forEach((item, at) => form.append(`file[${at}]`, item))
    else form.append('file', file)
    for (const [name, value] of Object.entries({ ...extra, ...commonFields(url) }))
      form.append(name, fieldText(value))
    return http.request({ url, data: form })
  },

  callCancel: () => http.cancel(),
}
