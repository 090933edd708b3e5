/*
 * Checks on the map of the kit page that a drag moves the map without counting as a tap, that a
 * marker answers where the drag left it, and that locating and searching work afterwards.
 */
import { expect } from 'vitest'
import { drag } from './finger'
import { flow } from './harness'

flow('a finger moves the map and taps what stands on it', async ({ open, service }) => {
  const geolocation = { longitude: 120.6296, latitude: 31.3128 }
  const page = await open({ path: '/login', context: { geolocation, permissions: ['geolocation'] } })
  await page.goto(`${service.url}/kit.html#/map`)
  const label = page.getByText('距离门店 2.7 公里')
  const nearest = page.locator('.qvr-cell').nth(1)
  await expect.poll(() => nearest.textContent()).toContain('文三路')

  const marker = (await page.locator('.plain-map-mark', { has: label }).boundingBox())!
  // The point lies on the marker's middle line, 15 pixels above its lower edge.
  const tip = { x: marker.x + marker.width / 2, y: marker.y + marker.height - 15 }
  await drag(page, tip, { x: -40, y: 30 }, { rests: true })
  expect(await page.getByText('顾客', { exact: true }).count()).toBe(0)
  const moved = (await label.boundingBox())!
  // The marker has to follow the finger exactly; rounding removes fractions of a pixel.
  expect([moved.x - marker.x, moved.y - marker.y].map(Math.round)).toEqual([-40, 30])
  // The same point of the marker, shifted by the drag.
  await page.touchscreen.tap(tip.x - 40, tip.y + 30)
  await page.getByText('顾客', { exact: true }).waitFor()

  await page.getByText('我的位置').tap()
  await expect.poll(() => label.isVisible()).toBe(true)
  await page.getByPlaceholder('搜索地点').fill('拙政')
  await page.getByPlaceholder('搜索地点').press('Enter')
  await expect.poll(() => nearest.textContent()).toContain('拙政花园')
})
