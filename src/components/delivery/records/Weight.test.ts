/*
 * Checks which price ends up beside which weight, what is reported when a quote has no price, and
 * what the input field accepts. `show` mounts a new component for each test and hands back its
 * controls. The spy `call` is shared, so each test sets its own answer before it mounts anything.
 */
import { createApp, nextTick } from 'vue'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import Weight from './Weight.vue'

const call = vi.spyOn($api, 'call')

// The price of a typed weight is requested a little later: in real time, the test might have ended by then.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function show() {
  const root = document.createElement('div')
  const changed = vi.fn()
  createApp(Weight, { params: { id: 'e101' }, tips: '', onChanged: changed })
    .use(createPinia())
    .mount(root)
  const tap = (weight: string) =>
    [...root.querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === weight)!.click()
  return { root, changed, tap, field: root.querySelector('input')! }
}

test('a late price never stands beside a newer weight', async () => {
  // Keeps the resolvers in the order of the requests, so that the test can answer the second one
  // first.
  const replies: ((reply: object) => void)[] = []
  call.mockImplementation(() => new Promise((resolve) => replies.push(resolve)))
  const { root, changed, tap } = show()
  tap('3')
  tap('5')
  replies[1]!({ data: { amount: 10 } })
  // The answer for 3 comes last. If the latest answer simply won, the sheet would end with weight
  // 3 at a price of 6 while 5 is chosen.
  replies[0]!({ data: { amount: 6 } })
  await vi.waitFor(() => expect(changed).toHaveBeenLastCalledWith({ weight: '5', amount: 10 }))
  await nextTick()
  expect(changed).not.toHaveBeenCalledWith({ weight: '3', amount: 6 })
  expect(root.querySelector('.price')!.textContent).toContain('续重5千克/10元')
})

test.each([
  ['a refused one', () => call.mockRejectedValue({ message: '服务繁忙' }), '计价失败'],
  [
    'one that is accepted but useless',
    () => call.mockResolvedValue({ data: { amount: 0, error_tips: '最多可加30千克' } }),
    '最多可加30千克',
  ],
])('a quote without a price says so: %s', async (_kind, answer, error_tips) => {
  answer()
  const { changed, tap } = show()
  tap('8')
  await vi.waitFor(() => expect(changed).toHaveBeenLastCalledWith({ weight: '8', amount: 0, error_tips }))
})

test.each(['0', '01', '1.5', '-1', 'x'])('"%s" is no weight: the field keeps what it held', async (typed) => {
  call.mockResolvedValue({ data: {} })
  const { field } = show()
  // The valid 12 goes in first, so that there is something to fall back on when the second text is
  // turned down.
  for (const text of ['12', typed]) {
    field.value = text
    // Setting `value` from a script fires no event, so the component would not notice the text
    // without this.
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  expect(field.value).toBe('12')
})

test('the price is that of the weight on show, whether it was typed or tapped last', async () => {
  call.mockImplementation(async (_path, fields) => {
    const { weight } = fields as { weight: string }
    return { data: { amount: Number(weight) * 2 } }
  })
  const { root, tap, field } = show()
  const shown = async () => {
    // Moves the fake clock on for the delayed request. The async form also lets promise callbacks
    // run, so the answer is in before the text is read.
    await vi.advanceTimersByTimeAsync(200)
    return root.querySelector('.price')!.textContent
  }
  const type = (text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  type('12')
  // The tap comes before the clock moves, while the price of the typed 12 is still due. That older
  // request must not win: 2 kg at 2 each gives 4.
  tap('2')
  expect(await shown()).toContain('续重2千克/4元')
  type('13')
  expect(await shown()).toContain('续重13千克/26元')
  // "1" and "1." are accepted on the way to a number, but "1.5" is not. The field goes back to
  // "1." and the price is that of 1 kg, which is 2.
  for (const text of ['1', '1.', '1.5']) type(text)
  expect(field.value).toBe('1.')
  expect(await shown()).toContain('续重1千克/2元')
})
