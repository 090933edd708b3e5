/*
 * Finds a recipient's details in pasted text, and answers picture uploads with one fixed address.
 */
import { readReceiver } from '../recognition'
import { refuse } from '../reply'
import { places } from '../seed/places'
import { area } from '../service'

export default area(({ main }, world) => {
  main.post('/order/nlpAddress/', ({ fields: { text = '', city } }) => {
    const receiver = readReceiver(text, city)
    // One recognised part is enough: text with just a phone number is answered.
    if (!receiver.name && !receiver.phone && !receiver.address) throw refuse('未识别到收货人信息')
    return receiver
  })

  // The demo service can't read pictures: it finds the same address in every one.
  main.post('/order/imageIdentify/', ({ fields: { image_url = '' } }) => {
    // The last path segment of the URL is the key in `world.files`.
    if (!world.files.has(image_url.split('/').at(-1)!)) throw refuse('图片不存在')
    const [{ province, city, address, name }] = places
    return { 0: '收件人：周明轩', 1: '13957100688', 2: '', 3: `${province}${city}${address}${name}6幢1203室` }
  })
})
