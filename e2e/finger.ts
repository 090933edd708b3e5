import type { Locator, Page } from 'playwright-core'

interface Way {
  x?: number
  y?: number
}

interface Lift {
  /** The finger stops before it is lifted, so that a list doesn't scroll on. */
  rests?: boolean
  /** The finger stays down, trembling a little, until this returns true. */
  until?: () => Promise<boolean>
}

/** Drags a finger over the page. */
export async function drag(page: Page, from: Required<Way>, by: Way, { rests, until }: Lift = {}) {
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) => {
    const point = { x: from.x + (by.x ?? 0) * (part ?? 0), y: from.y + (by.y ?? 0) * (part ?? 0) }
    return touch.send('Input.dispatchTouchEvent', { type, touchPoints: part === undefined ? [] : [point] })
  }
  await send('touchStart', 0)
  for (let step = 1; step <= 8; step++) {
    await send('touchMove', step / 8)
    await page.waitForTimeout(20)
  }
  if (rests) await page.waitForTimeout(350)
  for (let turn = 1; until && !(await until()); turn++) {
    await send('touchMove', turn % 2 ? 0.98 : 1)
    await page.waitForTimeout(50)
  }
  await send('touchEnd')
  await touch.detach()
}

/**
 * Waits until no page, sheet or question comes or goes any more: those that come ignore taps, and those that go may
 * hold buttons of the same name.
 */
export const comesToRest = (page: Page) =>
  page.locator('[class*="-enter-active"], [class*="-leave-active"]').first().waitFor({ state: 'detached' })

async function tap(page: Page, thing: Locator) {
  await comesToRest(page)
  await thing.waitFor()
  await comesToRest(page)
  await thing.tap()
}
export const tapText = (page: Page, text: string) => tap(page, page.getByText(text, { exact: true }))
export const tapButton = (page: Page, name: string) =>
  tap(page, page.getByRole('button', { name, exact: true }))
export const fill = (page: Page, placeholder: string, text: string) =>
  page.getByPlaceholder(placeholder, { exact: true }).fill(text)

/** What appears or is uncovered under a tapping finger takes no taps until the finger has paused. */
export const pause = (page: Page) => page.waitForTimeout(850)

/** Taps the same place several times, as an impatient or trembling finger does. */
export async function tapAgain(page: Page, place: { x: number; y: number }, { times = 2, gap = 250 } = {}) {
  for (let tap = 0; tap < times; tap++) {
    await page.touchscreen.tap(place.x, place.y)
    await page.waitForTimeout(gap)
  }
}

/**
 * Taps a point of `thing`, counted from its corner, as soon as `selector` has been drawn, and there again after `gap`
 * milliseconds. Taps from outside the page would come later on a busy machine.
 */
export const tapOnceThere = (
  thing: Locator,
  point: { x: number; y: number },
  selector: string,
  gap?: number,
) =>
  thing.evaluate(
    async (element, [{ x, y }, selector, gap]) => {
      const nextFrame = () => new Promise(requestAnimationFrame)
      while (!document.querySelector(selector)) await nextFrame()
      await nextFrame()
      const { left, top } = element.getBoundingClientRect()
      const [clientX, clientY] = [left + x, top + y]
      const tap = () => {
        const tapped = document.elementFromPoint(clientX, clientY)!
        for (const type of ['pointerdown', 'pointerup', 'click']) {
          const pointer = { clientX, clientY, pointerType: 'touch' }
          tapped.dispatchEvent(new PointerEvent(type, { ...pointer, bubbles: true, cancelable: true }))
        }
      }
      tap()
      if (gap === undefined) return
      await new Promise((resolve) => setTimeout(resolve, gap))
      tap()
    },
    [point, selector, gap] as const,
  )

export async function centre(thing: Locator) {
  const { x, y, width, height } = (await thing.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}
