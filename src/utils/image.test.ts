/*
 * Checks the size, quality, name and type that `compressor` gives a picture, with decoding,
 * drawing and encoding replaced by stubs.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { compressor } from './image'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// 4000 × 3000 shrinks to 1800 × 1350 by the factor 0.45, and 600 × 400 isn't enlarged. 9000 × 2
// would get a height of 0.23, which rounds to 0 and is raised to 1. `none` becomes NaN and so
// falls back to the default rule.
test.each([
  [4, [4000, 3000], [1800, 1350], 0.7],
  ['10', [4000, 3000], [700, 525], 0.7],
  [1, [3000, 4000], [768, 1024], 0.85],
  [7, [4000, 3000], [1024, 768], 0.85],
  ['none', [4000, 3000], [1024, 768], 0.85],
  [4, [600, 400], [600, 400], 0.7],
  [0, [9000, 2], [1024, 1], 0.85],
])('a picture of scene %s, %j, becomes %j', async (scene, [width, height], size, quality) => {
  vi.stubGlobal('createImageBitmap', async () => ({ width, height, close() {} }))
  const drawImage = vi.fn()
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage, fillRect() {} } as never)
  const encode = vi
    .spyOn(HTMLCanvasElement.prototype, 'toBlob')
    .mockImplementation((done, type) => done(new Blob(['small'], { type })))

  const file = await compressor(new File(['large'], 'cake.day.png'), scene)
  // The 5 bytes are the encoder's `small`; only the last ending of the name is replaced.
  expect(file).toMatchObject({ name: 'cake.day.jpg', type: 'image/jpeg', size: 5 })
  expect(drawImage.mock.lastCall?.slice(1)).toEqual([0, 0, ...size])
  expect(encode.mock.lastCall?.slice(1)).toEqual(['image/jpeg', quality])
})

test('what is no picture is refused with words for the user', async () => {
  vi.stubGlobal('createImageBitmap', () => Promise.reject(new DOMException('could not be decoded')))
  await expect(compressor(new File(['text'], 'a.txt'))).rejects.toEqual({ message: '图片无法读取，请换一张' })
})
