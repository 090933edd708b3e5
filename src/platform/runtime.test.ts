/*
 * Checks how the runtime takes the opening link out of the page's address and in which order it
 * asks the back listeners. Both live in module variables, so `start` sets the address first and
 * then imports a fresh copy of the module for each case.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'

async function start(address: string) {
  history.replaceState(null, '', address)
  vi.resetModules()
  return (await import('./runtime')).runtime
}

describe('links', () => {
  it.each([
    [
      '/?link=quelvor://order/detail?orderId=12&a=1#/login',
      ['quelvor://order/detail?orderId=12'],
      '/?a=1#/login',
    ],
    ['/?link=quelvor%3A%2F%2Fmessage%2Fim%3Fname%3DA%26id%3D2', ['quelvor://message/im?name=A&id=2'], '/'],
    ['/?link=https://elsewhere.example', [], '/'],
    ['/#/order?link=quelvor://a', [], '/#/order?link=quelvor://a'],
  ])('takes from %s', async (address, links, left) => {
    const runtime = await start(address)
    expect(location.pathname + location.search + location.hash).toBe(left)

    const open = vi.fn()
    runtime.onLink(open)
    // The first call uses up the link, so this one must add nothing to `open`.
    runtime.onLink(open)
    expect(open.mock.calls.flat()).toEqual(links)
  })
})

describe('back key', () => {
  let asked: string[]
  const listener = (name: string, takes: boolean) => () => {
    asked.push(name)
    return takes
  }
  beforeEach(() => (asked = []))

  it('asks the latest listener first, until one takes the step', async () => {
    const runtime = await start('/')
    runtime.onBack(listener('shell', true))
    const off = runtime.onBack(listener('page', true))
    runtime.onBack(listener('popup', false))

    expect(runtime.pressBack()).toBe(true)
    expect(asked).toEqual(['popup', 'page'])
    // Once 'page' is removed, the same press falls through to 'shell', the oldest listener.
    off()
    runtime.pressBack()
    expect(asked.slice(2)).toEqual(['popup', 'shell'])
  })
})
