/*
 * Mounts the shop and order filters into a bare page and works them as a user would, by the text
 * on buttons and by typing. Calls to `$api.call` end in a fake that records the request and
 * answers from three shops. `mount` sets `root`, which the query helpers read, so they see the
 * component that was mounted last. Timers are faked before each test, so delayed work runs only
 * when a test advances the clock.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive, type Component } from 'vue'
import { cardStyles, dispatchTypes, STYLE_PICTURES } from '@/lib/const/orderFilter'
import { useSettingStore } from '@/store/modules/setting'
import { service } from '@/utils/service'
import ListFilter from './ListFilter.vue'
import ShopPick from './ShopPick.vue'
import ShopPicker from './ShopPicker.vue'
import { loadFilter } from './useOrderFilter'

const asked: { city: string; page: number; keyword: string }[] = []
/**
 * The fake fails for this city, which shows what remains on the page when its shops can't be
 * loaded.
 */
const LOST = '330600'
const shops = [3, 5, 8].map((id) => ({
  id,
  title: `青禾烘焙（${id}号店）`,
  title_simple: `${id}号店`,
  address: '',
}))

vi.mock('vue-router', () => ({ useRouter: () => ({}) }))
// Vitest moves `vi.mock` above the imports. The factory can still use `asked`, `LOST` and `shops`,
// because `call` reads them only when a request is sent, after they have been set.
vi.mock('@/api', async (load) => ({
  ...(await load<object>()),
  $api: {
    call: async (_url: string, fields: (typeof asked)[0]) => {
      asked.push({ ...fields })
      if (fields.city === LOST) throw {}
      const data = shops.filter(({ title }) => title.includes(fields.keyword))
      // `total` is 7 though there are three shops at most, so a number taken from the service can
      // be told from a count of the loaded list.
      return { data: { data, total: 7, isLast: true } }
    },
  },
}))

let root: HTMLElement
function mount(component: Component, props: object) {
  root = document.body.appendChild(document.createElement('div'))
  return createApp(component, { ...props }).mount(root)
}

const buttons = () => [...root.querySelectorAll<HTMLButtonElement>('button')]
const texts = () => buttons().map((button) => button.textContent!.trim())
/**
 * Follows the buttons on the page, not the order in which they were tapped.
 */
const ticked = () => texts().filter((_text, at) => buttons()[at]!.getAttribute('aria-checked') === 'true')
async function tap(text: string) {
  buttons()
    .find((button) => button.textContent!.trim() === text)!
    .click()
  // Lets Vue redraw, so that the next query sees what the tap has changed.
  await nextTick()
}
async function type(text: string) {
  const input = root.querySelector('input')!
  input.value = text
  input.dispatchEvent(new Event('input'))
  // Moves the clock on by 300 ms, so that a search that waits for a pause in typing has run.
  await vi.advanceTimersByTimeAsync(300)
}

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, since the fake holds on to this very array.
  asked.length = 0
  document.body.innerHTML = ''
  setActivePinia(createPinia())
})
afterEach(() => vi.useRealTimers())

describe('ShopPick', () => {
  const cityList = [
    { name: '全部城市', value: '' },
    { name: '杭州市', value: 330100 },
    { name: '绍兴市', value: LOST },
  ]
  const open = async (props: object) => {
    const selected = vi.fn()
    mount(ShopPick, { cityList, onSelected: selected, ...props })
    // Advancing by 0 ms lets the answer to the first request arrive.
    await vi.advanceTimersByTimeAsync(0)
    return selected
  }

  test('hands back the shops in the order in which they were ticked', async () => {
    const selected = await open({ shopIds: '8,3' })
    expect(ticked()).toEqual(['青禾烘焙（3号店）', '青禾烘焙（8号店）'])
    await tap('青禾烘焙（5号店）')
    await tap('青禾烘焙（8号店）')
    await tap('确定')
    // From 8, 3 the taps add 5 and take out 8, which leaves 3, 5. The ids come back as text.
    expect(selected).toHaveBeenCalledWith({ city: '', shop_ids: ['3', '5'], shop_num: 2 })
    await tap('全部门店')
    await tap('确定')
    // All shops are handed back as an empty list with the number 0.
    expect(selected).toHaveBeenLastCalledWith({ city: '', shop_ids: [], shop_num: 0 })
  })

  test('a city alone covers all its shops', async () => {
    const selected = await open({ shopIds: '3' })
    await tap('杭州市')
    // The city is a number in `cityList` but goes out as text.
    expect(asked.at(-1)).toEqual({ city: '330100', page: 1, keyword: '' })
    await vi.advanceTimersByTimeAsync(0)
    await tap('确定')
    // The former tick on shop 3 is gone, and 7 is the `total` of the service.
    expect(selected).toHaveBeenCalledWith({ city: '330100', shop_ids: [], shop_num: 7 })

    // If the request fails, the city shows neither the shops nor the number of shops of the city chosen before.
    await tap('绍兴市')
    await vi.advanceTimersByTimeAsync(0)
    expect(texts()).not.toContain('青禾烘焙（3号店）')
    await tap('确定')
    expect(selected).toHaveBeenLastCalledWith({ city: LOST, shop_ids: [], shop_num: 0 })
  })

  test('a typed search drops the ticks; what was found and ticked outlives "确定"', async () => {
    const selected = await open({ shopIds: '3' })
    await type('5号')
    expect(texts()).not.toContain('全部门店')
    await tap('青禾烘焙（5号店）')
    await tap('确定')
    expect(selected).toHaveBeenCalledWith({ city: '', shop_ids: ['5'], shop_num: 1 })
    // Gives a search that might still be waiting the time to run; the tick must survive it.
    await vi.advanceTimersByTimeAsync(300)
    expect(ticked()).toEqual(['青禾烘焙（5号店）'])
  })

  test('where all shops are a choice like any other, it stands alone, and no city has it', async () => {
    const selected = await open({ allId: '0', disabledIds: ['8'] })
    // With `allId`, an empty choice doesn't count as all shops.
    expect(ticked()).toEqual([])
    await tap('青禾烘焙（3号店）')
    await tap('全部门店')
    // Shop 8 is disabled, so the tap changes nothing and "全部门店" stays ticked until shop 5 takes
    // its place.
    await tap('青禾烘焙（8号店）')
    expect(ticked()).toEqual(['全部门店'])
    await tap('青禾烘焙（5号店）')
    await tap('确定')
    expect(selected).toHaveBeenCalledWith({ city: '', shop_ids: ['5'], shop_num: 1 })
    await tap('杭州市')
    expect(texts()).not.toContain('全部门店')
  })
})

describe('ShopPicker', () => {
  const many = Array.from({ length: 11 }, (_, id) => ({
    id: id + 1,
    title: `${id + 1}号店`,
    title_simple: `${id + 1}号店`,
  }))

  test.each([
    [10, false],
    [11, true],
  ])('with %d shops there is a search: %s', (count, hasSearch) => {
    mount(ShopPicker, { listData: many.slice(0, count) })
    expect(!!root.querySelector('input')).toBe(hasSearch)
  })

  test('a shorter text finds more again', async () => {
    const selected = vi.fn()
    mount(ShopPicker, { listData: many, all: false, shop: { id: '2' }, onSelected: selected })
    await type('11')
    expect(texts()).toContain('11号店')
    expect(texts()).not.toContain('10号店')
    // The search has to start from the full list again: 10号店 isn't among the finds for `11`.
    await type('1')
    expect(texts()).toEqual(expect.arrayContaining(['1号店', '10号店', '11号店']))
    await tap('10号店')
    expect(selected).toHaveBeenCalledWith(many[9])
    // 2号店 doesn't match the typed `1`, so the choice has also ended the search.
    expect(texts()).toContain('2号店')
  })
})

describe('ListFilter', () => {
  const open = (value: string, isBar = false) => {
    useSettingStore().setSetting({ show_order_filter: isBar ? 1 : 0 })
    const selected = vi.fn()
    // Reactive, and kept by the test, so that what the component writes into `sort` can be read
    // here. The source `gone` isn't among `sources`.
    const filters = reactive({
      type: 0,
      types: cardStyles,
      sort: { delivery: '5', cancel: '7' } as Record<string, string | number>,
      source: 'gone',
      sources: [{ name: '维墨', value: 'velmora' }],
      dispatchType: dispatchTypes,
    })
    const panel = mount(ListFilter, { value, filters, onSelected: selected }) as unknown as { onOpen(): void }
    return { selected, filters, panel }
  }

  test('the panel sorts the tab on show, and filters by courier where couriers are called', async () => {
    const { selected, filters, panel } = open('delivery')
    panel.onOpen()
    await nextTick()
    expect([...root.querySelectorAll('.marked')].map((each) => each.textContent!.trim())).toEqual([
      '默认样式',
      '最新发单',
      '全部订单',
    ])
    await tap('最早发单')
    expect(selected).toHaveBeenCalledWith('sort', 4)
    // Only the entry of the tab on show changes, from `'5'` to 4.
    expect(filters.sort).toEqual({ delivery: 4, cancel: '7' })
    // No button is left, so the choice has closed the panel.
    expect(texts()).toEqual([])
  })

  test('the bar has no sort order where the tab has none; a platform that is gone still counts', async () => {
    open('cancel', true)
    // `sort` holds a code for `cancel`, yet no sort order is offered. The unknown source reads
    // 全部来源, but its button is still marked as active.
    expect(texts()).toEqual(['全部来源', '默认样式'])
    expect(buttons()[0]!.className).toContain('active')
    await tap('默认样式')
    // The second 默认样式 is the option, listed after the bar's button of the same name.
    expect(texts()).toEqual(['全部来源', '默认样式', '默认样式', '简洁模式', '批量模式'])
  })
})

test.each([
  [0, 2],
  ['1', 1],
])('where pictures were chosen, short cards (%j) that were switched on later win', (simple_show, type) => {
  // The style is stored before the setting is made. With 0 the result is 2, with the text `'1'` it
  // is 1.
  service.setOrderFilterConfig({ type: STYLE_PICTURES })
  useSettingStore().setSetting({ simple_show })
  expect(loadFilter().type).toBe(type)
})
