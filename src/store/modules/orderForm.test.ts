/*
 * Checks when the order form store keeps a half-typed new order and when it empties it. The tests
 * type a customer's name, go through saves, steps back or account switches, then reopen the form
 * and look at which name is left. Two of them settle the save's promise by hand, so that the user
 * can act before the answer arrives.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { changePage } from '@/utils/layers'
import { service } from '@/utils/service'
import { useOrderFormStore } from './orderForm'

// The drafts live in a map inside the store, so a name typed in one test would turn up in the next
// without a new Pinia.
beforeEach(() => setActivePinia(createPinia()))

/** The customer's name that stands in the form when it opens for a new order. */
function nameOfNew() {
  const store = useOrderFormStore()
  // This also puts the new order back on show, so a later `giveUp` or `kept` concerns that draft.
  store.takeUp(true)
  return store.getForm.real_name
}

test('an order that is changed leaves the new one alone', () => {
  const store = useOrderFormStore()
  store.takeUp(true)
  store.getForm.real_name = '陈小姐'
  store.takeUp(false)
  expect(store.getForm).toMatchObject({ id: 0, real_name: '', goods: [], system_remark: 0 })
  store.takeFields({ id: 'e88', real_name: '林先生' })
  store.giveUp()
  expect(nameOfNew()).toBe('陈小姐')
})

test.each([
  ['saved', undefined, ''],
  ['refused', { message: '超出配送范围' }, '陈小姐'],
  ['left without an answer', 'close', '陈小姐'],
])('who steps back before a new order is %s', async (_how, failure, name) => {
  const store = useOrderFormStore()
  store.takeUp(true)
  store.getForm.real_name = '陈小姐'
  let answer = () => {}
  const answered = new Promise<void>((resolve, reject) => {
    answer = () => (failure ? reject(failure) : resolve())
  })
  const saving = store.save(() => answered).catch(() => {})
  // `saving` is still set here, so this step back empties nothing. The same call after a refusal
  // does, because the page hasn't changed and `kept` stays undefined.
  store.giveUp()
  expect(nameOfNew()).toBe('陈小姐')
  answer()
  await saving
  expect(nameOfNew()).toBe(name)
  store.giveUp()
  expect(nameOfNew()).toBe('')
})

test.each(['before', 'after'])(
  'who has left, and opens the form again %s a refusal, is asked',
  async (when) => {
    const store = useOrderFormStore()
    store.takeUp(true)
    store.getForm.real_name = '陈小姐'
    let refuse = () => {}
    const saving = store.save(() => new Promise((_, reject) => (refuse = () => reject({ errno: 0 }))))
    store.giveUp()
    changePage({ key: `list ${when}`, isBrowser: false })
    // An order that is changed meanwhile is another one.
    store.takeUp(false)
    if (when === 'before') store.takeUp(true)
    refuse()
    await saving.catch(() => {})
    // Only the answer to the question gives the order up.
    store.giveUp()
    // The name must be read first: in the "after" case it is `nameOfNew` that brings back the
    // draft whose `kept` is compared.
    expect([nameOfNew(), store.kept]).toEqual(['陈小姐', 'unsaved'])
  },
)

test('a new order stays while its user looks whether it was saved', async () => {
  const store = useOrderFormStore()
  store.takeUp(true)
  store.getForm.real_name = '陈小姐'
  const lose = () =>
    store.create(() => Promise.reject({ message: '网络开小差' })).catch(() => Promise.reject('close'))
  await store.save(lose).catch(() => {})
  // This refusal is a real answer, but only to the second try, so 'lost' has to survive it.
  await store.save(() => Promise.reject({ errno: 5 })).catch(() => {})
  store.giveUp()
  expect([nameOfNew(), store.kept]).toEqual(['陈小姐', 'lost'])
  store.resetForm()
  expect(store.kept).toBeUndefined()
})

test('a half-typed order waits for the account that has begun it', () => {
  const store = useOrderFormStore()
  const shop = { id: 302, title: '武林店' }
  const open = (merchant: number, id: number, isNew = true) => {
    service.setMerchantInfo({ id: merchant })
    service.setAccountInfo({ id })
    store.takeUp(isNew)
    return [store.getForm.real_name, store.shop]
  }
  open(7, 1)
  store.getForm.real_name = '陈小姐'
  store.shop = shop
  expect(open(7, 2)).toEqual(['', undefined])
  // An order that is opened to be changed doesn't replace the new one either.
  expect(open(8, 1, false)).toEqual(['', undefined])
  store.takeFields({ id: 'e88', real_name: '林先生' })
  expect(open(7, 1)).toEqual(['陈小姐', shop])
  expect(open(7, 2)).toEqual(['', undefined])
})
