import { $api } from '@/api'
import { platform } from '@/platform'
import { untilAnswered } from './untilAnswered'

const announce = () => $api.call('/init/init/', { cid: platform.push.clientId })
const insist = untilAnswered(announce)

/**
 * Tells the service under which push client id this phone can be reached, after a failure again and again. From then on
 * the phone gets the pushes of the merchant on show.
 */
export const announcePhone = () => void announce().catch(insist)
