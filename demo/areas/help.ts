/*
 * Sends the privacy policy as Base64, which a client must decode before showing it.
 */
import { policy } from '../agreements'
import { area } from '../service'

export default area(({ main }) => {
  main.open.post('/help/privacy/', () => Buffer.from(policy).toString('base64'))
})
