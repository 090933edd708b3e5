import { vi } from 'vitest'
import { useInitStore } from '@/store/modules/init'

/** What a library's operations do when they are called; the keys have the form `Class.operation`. */
export type Answers = Record<string, (...values: never[]) => unknown>

/** The global variable in which each platform's library stands. */
export const platforms = { gaode: 'AMap', baidu: 'BMap', velmora: 'vmfnMap' } as const

const values = ['Point', 'LngLat', 'Pixel', 'Size']

/**
 * Replaces a map provider's library, which needs a key from the provider. Any class can be created and any
 * operation called; all calls are recorded as text.
 */
export function fakeLibrary(platform: keyof typeof platforms, answers: Answers = {}) {
  const calls: string[] = []
  const names = new WeakMap<object, string>()

  function textOf(value: unknown): string {
    if (typeof value === 'function') return 'ƒ'
    if (typeof value !== 'object' || !value) return String(value)
    if (names.has(value)) return names.get(value)!
    if (value instanceof HTMLElement) return value.outerHTML
    if (Array.isArray(value)) return `[${value.map(textOf).join(' ')}]`
    const fields = Object.entries(value).filter(([, field]) => field !== undefined)
    return `{${fields.map(([key, field]) => `${key}: ${textOf(field)}`).join(', ')}}`
  }
  const note = (name: string, given: unknown[]) => calls.push([name, ...given.map(textOf)].join(' '))

  function classOf(name: string) {
    return class {
      constructor(...given: unknown[]) {
        if (values.includes(name)) {
          const [lng, lat] = given
          Object.assign(this, { lng, lat })
          names.set(this, `${given.join()}`)
          return
        }
        if (name !== 'Overlay') note(name, given)
        const made = new Proxy(this, {
          get(target, key) {
            const isOwn = key in target || typeof key === 'symbol' || /^(then|__.*)$/.test(key)
            if (isOwn) return Reflect.get(target, key)
            return (...passed: unknown[]) => {
              note(`${name}.${key}`, passed)
              return answers[`${name}.${key}`]?.(...(passed as never[]))
            }
          },
        })
        names.set(made, name)
        return made
      }
    }
  }

  const plugin = (_name: string, ready: () => void) => ready()
  const classes: Record<string, unknown> = { plugin, ANCHOR_BOTTOM_RIGHT: 'bottom right' }
  const library = new Proxy(classes, { get: (known, name: string) => (known[name] ??= classOf(name)) })
  vi.stubGlobal(platforms[platform], library)
  vi.stubGlobal('BMAP_STATUS_SUCCESS', 0)
  useInitStore().mapConfig = { platform }
  return {
    calls,
    /** The calls since `taken()` was last used. */
    taken: () => calls.splice(0),
  }
}
