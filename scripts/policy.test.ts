/*
 * Builds one policy from a small page and some settings, and checks three of its directives for
 * what they let in and leave out.
 */
import { expect, test } from 'vitest'
import { contentPolicy } from './policy.ts'

const rule = (policy: string, name: string) => policy.split('; ').find((each) => each.startsWith(`${name} `))!

test('the policy lets the page run its own scripts, and ask the hosts that the settings name', () => {
  const policy = contentPolicy('<script>go()</script><script type="module" src="./a.js"></script>', {
    VITE_API_ROOT: 'https://api.orders.example/v1',
    VITE_API_PICK: '/pick',
    VITE_STATIC_ROOT: 'http://static.orders.example/files',
    VITE_PUSH_STREAM: 'https://push.orders.example:8443/stream',
    VITE_SITE_URL: 'https://www.shop.example.cn',
    VITE_OWN_HOSTS: 'files.store.example',
    VITE_MAKE_SIGN_KEY: 'https://secret.example',
  })
  // The hash is that of `go()` alone: the script with attributes isn't inline code, and is covered
  // by `'self'`.
  expect(rule(policy, 'script-src')).toMatch(
    "script-src 'self' 'wasm-unsafe-eval' 'sha256-5KYv+PUboo5h+0+YAtGRPbwv5d/QxzHslP4YGnUaxRw=' https://",
  )
  // Skips the directive's name, `'self'` and `blob:`, and stops before the map hosts. `/pick` is
  // no full address, and the sign key's name isn't among those that count, so neither appears.
  expect(rule(policy, 'connect-src').split(' ').slice(3, 10)).toEqual([
    'https://api.orders.example',
    'http://static.orders.example',
    'https://push.orders.example:8443',
    'https://www.shop.example.cn',
    'https://shop.example.cn',
    'https://*.shop.example.cn',
    'https://files.store.example',
  ])
  // Pictures may come without encryption only from hosts that the settings name with "http:".
  expect(rule(policy, 'img-src')).toBe("img-src 'self' https: data: blob: http://static.orders.example")
})
