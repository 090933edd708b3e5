import type { Page } from 'playwright-core'

interface Way {
  x?: number
  y?: number
}

/** A finger that moves over the page. With `rests` it stops before it is lifted, so that nothing rolls on. */
export async function drag(page: Page, from: Required<Way>, by: Way, { rests = false } = {}) {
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
  await send('touchEnd')
  await touch.detach()
}
