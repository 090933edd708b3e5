import { platform } from '@/platform'
import { eventBus } from '@/utils/eventBus'
import { onMerchantEnd } from './merchant'

const waiting = new Set<() => void>()
onMerchantEnd(() => waiting.forEach((stop) => stop()))

/**
 * Returns a function for after a lost answer: it asks the service what holds now, and repeats that whenever the line or
 * the app comes back, until an answer has come or the merchant ends.
 */
export function untilAnswered(ask: () => Promise<unknown>) {
  let off = () => {}
  let newest = 0
  function stop() {
    waiting.delete(stop)
    eventBus.$off('appResume', run)
    off()
  }
  /** An answer to an earlier question doesn't tell what a change after it has become. */
  function run() {
    const turn = ++newest
    void ask().then(
      () => turn === newest && stop(),
      () => {},
    )
  }
  return () => {
    if (!waiting.has(stop)) {
      waiting.add(stop)
      eventBus.$on('appResume', run)
      off = platform.push.onGap(run)
    }
    run()
  }
}
