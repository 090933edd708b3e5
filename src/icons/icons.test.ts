/*
 * Checks that icon names have drawings, that a provider's data leads to its logo, and that the
 * service's icon script is read as text, filtered and put into the page. The tests share state:
 * the names in serviceIcons and the address loaded last live in modules and outlast a test. The
 * test of the client's own drawing must therefore run before the one that loads the script, since
 * both use the icon "order".
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import SvgIcon from '@/components/kit/SvgIcon.vue'
import { drawAll } from '../../scripts/icons'
import { logos } from './logos'
import { icons } from './names'
import { providerIcon } from './providerIcon'
import { insertSymbols, loadIconScript, readIconScript } from './serviceScript'

vi.mock('@/utils/link', () => ({ isOwnHost: (address: string) => address.includes('shop.example') }))

/**
 * The alert stands outside the symbols, and the circle inside a group, so reading has to skip the
 * one and descend to the other.
 */
const script = `window.icons='<svg><symbol id="icon-order" viewBox="0 0 1024 1024"><path d="M0 0h9z" fill="#f00"></path></symbol>
<symbol id="icon-pay-card" viewBox="0 0 24 24"><g><circle r="4"/></g></symbol></svg>';alert(1)`

// Empties the page only; a symbol left over from another test would spoil the count of
// "#icon-order".
beforeEach(() => document.body.replaceChildren())

it('draws every icon and logo, each name once', () => {
  const names = [...Object.keys(icons), ...Object.keys(logos).map((key) => `${key}-o`)]
  const drawn = Object.entries(drawAll())
  expect(drawn.map(([name]) => name).sort()).toEqual([...new Set(names)].sort())
  // Collects the drawings that don't start with a shape, so a failure shows which they are.
  expect(drawn.filter(([, shapes]) => !/^<(g|path|rect)\b/.test(shapes))).toEqual([])
})

// "dada" has no drawing without "-o", so the second name tried, "dada-o", wins before the tag
// counts. "constructor" exists on every plain object, and must not pass for a logo. A null name
// turns into the text "null", which no logo has.
it.each([
  [{ icon_name: 'dada-o', tag: 'shunfeng' }, 'dada-o'],
  [{ icon_name: 'dada', tag: 'shunfeng' }, 'dada-o'],
  [{ icon_name: 'unheard', tag: 'shunfeng' }, 'shunfeng-o'],
  [{ tag: 'shunfeng|enjoy' }, 'shunfeng-o'],
  [{ tag: 'constructor' }, 'default-o'],
  [{}, 'default-o'],
  [{ icon_name: null, tag: null }, 'default-o'],
  [{ icon_name: 7, tag: 7 }, 'default-o'],
])('finds the icon of provider %o', (entry, icon) =>
  expect(providerIcon(entry as { tag?: string })).toBe(icon),
)

describe('the service’s icon script', () => {
  it('gives its symbols, also from a text in double quotes', () => {
    // JSON.stringify puts a backslash before each double quote and writes the line break as \n;
    // the reader must undo the first and turn the second into a space.
    for (const text of [script, JSON.stringify(script)]) {
      const found = readIconScript(text)
      expect([...found.keys()]).toEqual(['order', 'pay-card'])
      expect(found.get('order')!.querySelector('path')!.getAttribute('fill')).toBe('#f00')
      expect(found.get('pay-card')!.querySelector('circle')!.getAttribute('r')).toBe('4')
    }
  })

  // In CSS, u\72l means url. The reader turns \7 into a space, and the slashes that remain still
  // bar the value.
  it.each([
    ['<script>alert(1)</script>'],
    ['<path d="M0 0" onclick="alert(1)" onload="alert(1)"/>'],
    ['<image href="https://bad.example/a.png"/>'],
    ['<use href="https://bad.example/a.svg#x"/>'],
    ['<a href="javascript:alert(1)"><path d="M0 0"/></a>'],
    ['<foreignObject><img src="x" onerror="alert(1)"></foreignObject>'],
    ['<path d="M0 0" style="fill:url(https://bad.example)" fill="url(https://bad.example/#a)"/>'],
    ['<path d="M0 0" fill="u\\72l(//bad.example)"/>'],
    ['<animate attributeName="href" values="javascript:alert(1)"/>'],
    ['<style>@import "https://bad.example"</style>'],
  ])('keeps out %s', (inside) => {
    // The empty path keeps the icon in the result when nothing of the case survives; without it,
    // get would find nothing to check.
    const icon = readIconScript(`'<symbol id="icon-x" onload="alert(1)"><path/>${inside}</symbol>'`).get('x')
    expect(icon!.outerHTML).not.toMatch(/alert|bad\.example|script|on\w+=|href|style|<img/i)
  })

  it('leaves out a symbol without a shape, which would hide the client’s drawing', () => {
    expect(readIconScript(`'<symbol id="icon-order"><image href="a.png"/></symbol>'`).size).toBe(0)
  })

  it('wins over the client’s drawing once it is there', async () => {
    const root = document.createElement('i')
    createApp(SvgIcon, { iconClass: 'icon-order' }).mount(root)
    // The client's drawings come from a dynamic import, so they appear some time after mounting.
    await vi.waitFor(() => expect(root.querySelector('svg > *')).not.toBeNull())
    expect(root.querySelector('use')).toBeNull()
    insertSymbols(readIconScript(script))
    // The second insertion must replace the first, or the page would hold two elements with one
    // id.
    insertSymbols(readIconScript(script))
    await nextTick()
    expect(root.querySelector('use')!.getAttribute('href')).toBe('#icon-order')
    expect(document.querySelectorAll('#icon-order')).toHaveLength(1)
  })

  it.each([null, undefined, 7])('has none for the name %s, which leaves an empty space', (iconClass) => {
    const root = document.createElement('i')
    createApp(SvgIcon, { iconClass }).mount(root)
    expect(root.innerHTML).toContain('<svg')
  })

  it('is fetched from the service’s own hosts over https only', async () => {
    const fetched = vi.fn(async () => new Response(script))
    vi.stubGlobal('fetch', fetched)
    await loadIconScript('https://bad.example/icons.js')
    // This host passes the stubbed check, so it is the protocol that stops the request.
    await loadIconScript('http://shop.example/icons.js')
    expect(fetched).not.toHaveBeenCalled()
    await loadIconScript('https://shop.example/icons.js?v=2')
    // The same address again must not cause a second request.
    await loadIconScript('https://shop.example/icons.js?v=2')
    expect(fetched).toHaveBeenCalledOnce()
    expect(document.querySelector('#icon-pay-card')).not.toBeNull()
  })
})
