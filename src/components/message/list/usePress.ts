/** A finger that stays down longer, in milliseconds, holds. */
const HOLD = 300

/**
 * Tells a tap from a hold, for `v-on`. A finger that has moved up or down by a pixel was about to scroll and does
 * neither. Taps come as clicks, which the shell lets through only when they were meant.
 */
export function usePress({ tap, hold }: { tap: () => void; hold: () => void }) {
  let down: { y: number; at: number } | undefined
  let isTap = true

  return {
    pointerdown({ clientY, timeStamp }: PointerEvent) {
      down = { y: clientY, at: timeStamp }
    },
    pointerup({ clientY, timeStamp }: PointerEvent) {
      if (!down) return
      const isStill = Math.abs(clientY - down.y) < 1
      const isHeld = timeStamp - down.at > HOLD
      down = undefined
      isTap = isStill && !isHeld
      if (isStill && isHeld) hold()
    },
    click({ detail }: MouseEvent) {
      // Keys click too, without a pointer.
      if (isTap || !detail) tap()
    },
    // The browser's own menu for pictures would end the hold.
    contextmenu: (event: Event) => event.preventDefault(),
  }
}
