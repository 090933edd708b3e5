import { $api } from '@/api'
import { platform } from '@/platform'
import { untilAnswered } from './untilAnswered'

/**
 * Tells the service under which push client id this phone can be reached. From then on the phone gets the pushes of the
 * merchant on show.
 */
export const announcePhone = untilAnswered(() => $api.call('/init/init/', { cid: platform.push.clientId }))
