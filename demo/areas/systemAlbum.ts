/*
 * Lists the goods pictures from all the merchant's orders, each once, with the requested order_id
 * as their album id.
 */
import { pageOf } from '../reply'
import { area } from '../service'

export default area(({ main }) => {
  main.get('/SystemAlbum/getSystemAlbumImages/', ({ fields, merchant }) => {
    const pictures = new Set(merchant.orders.flatMap(({ goods }) => goods.map(({ thumb }) => thumb)))
    const photos = [...pictures].map((src) => ({ src, system_album_id: fields.order_id }))
    return pageOf(photos, { page: fields.page, count: '9' })
  })
})
