/**
 * `hear` gets each step in the history before the router does. Listeners on the window run in the order in
 * which they were added, so this file must load before the router.
 */
export const steps: { hear?: (event: PopStateEvent) => void } = {}

window.addEventListener('popstate', (event) => steps.hear?.(event))
