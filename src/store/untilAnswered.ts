import { platform } from '@/platform'
import { eventBus } from '@/utils/eventBus'
import { onMerchantEnd } from './merchant'

/** The questions that still have no answer. */
const open = new Set<() => void>()
const askAgain = () => open.forEach((run) => run())
eventBus.$on('appResume', askAgain)
platform.push.onGap(askAgain)
onMerchantEnd(() => open.clear())

/**
 * Returns a function for after a lost answer: it asks the service what holds now, and repeats that whenever the line or
 * the app comes back, until an answer has come or the merchant ends.
 */
export function untilAnswered(ask: () => Promise<unknown>) {
  let newest = 0
  function run() {
    const turn = ++newest
    // An earlier answer doesn't tell what has become of a change after it.
    void ask().then(
      () => turn === newest && open.delete(run),
      () => {},
    )
  }
  return () => {
    open.add(run)
    run()
  }
}
