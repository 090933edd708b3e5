/*
 * Checks the number helpers alone, then the stepper together with a parent. `mount` plays that
 * parent: it records each event and writes the number back, so that the stepper renders again with
 * it. Tests act through `tap` and `type`, which wait for the update, and then compare `events` and
 * the input.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { addStep, cleanNumber } from './stepper'
import Stepper from './Stepper.vue'

// Plain addition would make 0.30000000000000004 of 0.2 and 0.1.
test.each([
  [0.29, -0.01, 0.28],
  [0.2, 0.1, 0.3],
  [1.005, 1, 2.005],
  [99, 3, 102],
])('%f and %f make %f', (value, step, sum) => expect(addStep(value, step)).toBe(sum))

// A point at the end stays even for whole numbers, and the Chinese full stop counts as a point.
// Decimals after the second are cut, not rounded.
test.each([
  ['12a3', true, '123'],
  ['1.5', true, '1.'],
  ['1。', true, '1.'],
  ['a12.345b', false, '12.34'],
  ['-3', false, '3'],
  ['12.', false, '12.'],
  ['.5', false, '0.5'],
  ['x', false, ''],
])('of "%s" typed (whole numbers: %s) stays "%s"', (text, integer, kept) =>
  expect(cleanNumber(text, integer)).toBe(kept),
)

/** A stepper whose parent writes the number back, with 0 for an empty text. */
function mount(props: Record<string, unknown>) {
  const value = ref(props.value)
  const events: unknown[] = []
  const keep = (name: string) => (event: { num: unknown }) => {
    events.push([name, event.num])
    value.value = Number(event.num)
  }
  const listeners = {
    onPlus: keep('plus'),
    onMinus: keep('minus'),
    onChange: keep('change'),
    onError: (button: string) => events.push(['error', button]),
  }
  // The root must be in the document, or its input couldn't get the focus.
  const root = document.body.appendChild(document.createElement('div'))
  createApp(() => h(Stepper, { ...props, ...listeners, value: value.value } as never)).mount(root)
  // Looked up on each call, since the input comes and goes with the number.
  const input = () => root.querySelector('input')
  return {
    events,
    input,
    async tap(name: 'plus' | 'minus') {
      root.querySelector<HTMLButtonElement>(`.${name}`)!.click()
      // A timeout, unlike `nextTick`, also lets the promises of `beforeChange` settle first.
      await new Promise((resolve) => setTimeout(resolve))
    },
    async type(text: string) {
      input()!.value = text
      // Setting `value` in code fires no event, so it is sent by hand.
      input()!.dispatchEvent(new Event('input'))
      await nextTick()
    },
  }
}

test('at 0 only the plus button is there; a step beyond the limit ends at it', async () => {
  const stepper = mount({ value: 0, step: 3, max: 4 })
  expect(stepper.input()).toBeNull()
  await stepper.tap('plus')
  await stepper.tap('plus')
  // The second tap would make 6, so it reports an error and ends at 4. This third one, at the
  // limit, reports nothing.
  await stepper.tap('plus')
  expect(stepper.events).toEqual([
    ['plus', 3],
    ['error', 'plus'],
    ['plus', 4],
  ])
})

test('5 can be replaced by 12: the input stays while it has the focus', async () => {
  const stepper = mount({ value: 5 })
  stepper.input()!.focus()
  // The parent now holds 0, which would remove the input if it didn't have the focus.
  await stepper.type('')
  expect(stepper.input()?.value).toBe('')
  await stepper.type('0')
  await stepper.type('0.')
  expect(stepper.input()?.value).toBe('0.')
  await stepper.type('12')
  stepper.input()!.blur()
  await nextTick()
  expect(stepper.input()?.value).toBe('12')

  stepper.input()!.focus()
  await stepper.type('')
  stepper.input()!.blur()
  await nextTick()
  expect(stepper.input()).toBeNull()
})

test('1.5 pieces, typed key by key, are 1', async () => {
  const stepper = mount({ value: 3, integer: true })
  stepper.input()!.focus()
  for (const text of ['1', '1.', '1.5']) await stepper.type(text)
  expect(stepper.input()?.value).toBe('1.')
  // The parent gets "1" for each key, while the input keeps the point until it loses the focus.
  expect(stepper.events).toEqual(Array(3).fill(['change', '1']))
  stepper.input()!.blur()
  await nextTick()
  expect(stepper.input()?.value).toBe('1')
})

test('`beforeChange` lets a minus through unless it refuses, a plus only when it agrees', async () => {
  const beforeChange = vi.fn().mockResolvedValue(undefined)
  const stepper = mount({ value: 2, name: 'sku', beforeChange })
  await stepper.tap('plus')
  await stepper.tap('minus')
  // Holds for one call only: the minus from 1 to 0 is refused and leaves no event.
  beforeChange.mockRejectedValueOnce(new Error('no'))
  await stepper.tap('minus')
  expect(stepper.events).toEqual([['minus', 1]])
  expect(beforeChange.mock.calls).toEqual([
    [3, 'sku'],
    [1, 'sku'],
    [0, 'sku'],
  ])
})
