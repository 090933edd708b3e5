/*
 * Checks through the browser's own reading of the manifest that the client opens standalone and
 * that its icons have the sizes they claim.
 */
import { expect } from 'vitest'
import { flow } from './harness'

interface Manifest {
  display: string
  icons: { src: string; sizes: string }[]
}

flow('the client can be added to the home screen, with its icons', async ({ open }) => {
  const page = await open({ path: '/login' })
  const tools = await page.context().newCDPSession(page)
  const { url, errors, data = '' } = await tools.send('Page.getAppManifest')
  expect(errors).toEqual([])
  const { display, icons } = JSON.parse(data) as Manifest
  expect(display).toBe('standalone')

  const apple = await page.locator('[rel=apple-touch-icon]').getAttribute('href')
  for (const { src, sizes } of [...icons, { src: apple!, sizes: '180x180' }]) {
    // Decoding gives the real size of the picture. Relative paths are resolved against the
    // manifest's address, as the browser does it.
    const size = await page.evaluate(async (src) => {
      const icon = Object.assign(new Image(), { src })
      await icon.decode()
      return `${icon.width}x${icon.height}`
    }, new URL(src, url).href)
    expect(size, src).toBe(sizes)
  }
})
