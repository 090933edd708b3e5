/** A press longer than this many milliseconds is a long press. */
const HOLD = 300

/**
 * Handlers for `v-on` that tell a tap from a long press. A finger that has moved up or down by a pixel or more was
 * scrolling and counts as neither. Taps come as clicks, because `shell/taps.ts` drops clicks that weren't meant.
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
      // Enter and Space click too, without a pointer; `detail` is 0 then.
      if (isTap || !detail) tap()
    },
    // The browser's menu for pictures would interrupt a long press.
    contextmenu: (event: Event) => event.preventDefault(),
  }
}
