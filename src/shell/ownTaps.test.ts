import { expect, test, vi } from 'vitest'
import { keepTapsToTheirOwn } from './ownTaps'

test('a tap runs only the button that the finger came down on', () => {
  keepTapsToTheirOwn()
  const onClick = vi.fn()
  document.body.innerHTML = '<button><b>加小费</b></button><button>取消配送</button><p>收货地址</p>'
  document.body.addEventListener('click', ({ target }) => onClick((target as Element).textContent))
  const [tip, cancel] = document.querySelectorAll('button')
  const event = (type: string, pointerType = 'touch') =>
    new PointerEvent(type, { bubbles: true, pointerType })

  tip!.firstElementChild!.dispatchEvent(event('pointerdown'))
  cancel!.dispatchEvent(event('click'))
  expect(onClick).not.toHaveBeenCalled()

  // The button itself, a text that is none, and a click by the keyboard or the code
  const text = document.querySelector('p')!
  tip!.dispatchEvent(event('click'))
  text.dispatchEvent(event('click'))
  cancel!.click()
  // Just beside a button
  text.dispatchEvent(event('pointerdown'))
  tip!.dispatchEvent(event('click'))
  expect(onClick.mock.calls.flat()).toEqual(['加小费', '收货地址', '取消配送', '加小费'])
})
