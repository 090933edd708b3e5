/*
 * Mounts the number field in a small parent and works it as a user would, by its buttons and by
 * typing. The tests compare the number the parent receives, the text left in the field and the
 * toast.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { toast } from '@/utils/toast'
import InputNum from './InputNum.vue'

/** Mounts the field with a parent that writes the number back. */
function mount(props: { value?: number; maxNum?: number }) {
  const value = ref(props.value)
  const root = document.createElement('div')
  const write = (next: number) => void (value.value = next)
  // Reading `value.value` inside the render function makes the parent render again after each
  // write, so the field gets its own number back.
  createApp(() => h(InputNum, { ...props, value: value.value, 'onUpdate:value': write })).mount(root)
  const input = root.querySelector('input')!
  return {
    value,
    input,
    tap: (name: string) => root.querySelector<HTMLElement>(`[aria-label=${name}]`)!.click(),
    async type(text: string) {
      input.value = text
      // Setting `value` from a script fires no event, so the field would not notice the text
      // without this one.
      input.dispatchEvent(new Event('input'))
      await nextTick()
    },
  }
}

beforeEach(() => void (toast.value = undefined))

test.each([
  [{ value: undefined }, '减少', 0],
  [{ value: 0.5 }, '减少', 0],
  [{ value: 2.5, maxNum: 3 }, '增加', 3],
])('a step from %o (%s) ends at %d without a word', (props, button, end) => {
  const { value, tap } = mount(props)
  tap(button)
  expect(value.value).toBe(end)
  expect(toast.value).toBeUndefined()
})

// A `maxNum` of 0 is a real bound and must not be taken for a missing one.
test('at the upper bound the plus button says why it does nothing', () => {
  const { value, tap } = mount({ value: 0, maxNum: 0 })
  tap('增加')
  expect(value.value).toBe(0)
  expect(toast.value?.text).toBe('不能超过当前库存数量')
})

test.each([
  ['12.', '12.', 12],
  ['', '', 0],
  ['-12.349', '12.34', 12.34],
  ['31', '30', 30],
])('"%s" typed stands as "%s"', async (text, shown, number) => {
  // "-12.349" loses its sign and is cut, not rounded, to 12.34. "12." keeps its point, so that
  // decimals can still be typed, while the number is already 12.
  const { value, input, type } = mount({ value: 5, maxNum: 30 })
  await type(text)
  expect([input.value, value.value]).toEqual([shown, number])
})
