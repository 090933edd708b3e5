/**
 * What hears of a step in the history before the router does. Of the listeners on the window the first to be added runs
 * first, so this file loads with the client.
 */
export const steps: { hear?: (event: PopStateEvent) => void } = {}

window.addEventListener('popstate', (event) => steps.hear?.(event))
