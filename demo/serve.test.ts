// @vitest-environment node
import { expect, test } from 'vitest'
import { serveClient } from './serve'

test('only this machine reaches the switches of the demo service, unless it is told otherwise', async () => {
  const service = await serveClient('.')
  const { port } = new URL(service.url)
  const answersAt = (host: string) =>
    fetch(`http://${host}:${port}/demo/control/`).then(
      ({ ok }) => ok,
      () => false,
    )
  // 127.0.0.2 is this machine too, but the service doesn't listen there.
  expect([await answersAt('localhost'), await answersAt('127.0.0.2')]).toEqual([true, false])
  await service.close()
})
