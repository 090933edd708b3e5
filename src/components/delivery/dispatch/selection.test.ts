/*
 * Checks which couriers end up ticked, after a tap on one entry or a group, or when `preselect`
 * applies the merchant's usual setting. Short texts are turned into entries and groups, the
 * function under test changes them or returns its choice, and the ticked tags are joined to a text
 * again. Entries are changed in place, so every case builds its own groups. The settings decide
 * how many may be ticked and by which rule, and the style decides where page and popup differ.
 */
import { expect, test } from 'vitest'
import type { DispatchEntry, DispatchGroup, DispatchSetting } from '@/types/delivery'
import { isAllChecked, preselect, toggle, toggleGroup } from './selection'
import { columnStyle, rowStyle } from './style'

/** "dada8" costs 8 yuan, "dada?" has no price yet, "dada!" failed, "rider+" are riders who take orders themselves. */
function entry(text: string): DispatchEntry {
  // The tag is matched lazily, because `\w` also covers digits: "dada12" gives the tag "dada" and
  // the amount 12, where a greedy match would keep the digits in the tag.
  const [, tag = '', mark, amount] = /^(\w+?)([?!+]?)(\d*)$/.exec(text)!
  const hasPrice = !['oneself', 'picker', 'other'].includes(tag)
  // A field is added only if the text asks for it, so an entry without digits has no `amount` at
  // all, rather than 0.
  return {
    tag,
    name: tag,
    type: hasPrice ? 1 : 0,
    ...(amount && { amount: Number(amount) }),
    ...(mark === '?' && { asked: 1 }),
    ...(mark === '!' && { isFailed: true }),
    ...(tag === 'rider' && { dispatch_type: mark === '+' ? 1 : 0 }),
  }
}
const entries = (text: string) => text.split(' ').filter(Boolean).map(entry)
const group = (value: string, text: string): DispatchGroup => ({ name: value, value, items: entries(text) })
/**
 * Tags come in the order of the list, not in the order in which they were ticked.
 */
const ticked = (groups: DispatchGroup[]) =>
  groups
    .flatMap(({ items }) => items)
    .filter(({ is_checked }) => is_checked)
    .map(({ tag }) => tag)
    .join(' ')

const single = {}
const several = { multi_delivery: 1 }
const styles = { page: rowStyle, popup: columnStyle }

// The columns are view, setting, ticks before, tapped tag and ticks after. With a single choice a
// tap replaces the tick; with several it adds or removes one. The merchant's own ways go out
// alone: tapping "oneself" removes "dada" and "shunfeng". A second tap on "oneself" clears it in
// the popup but not on the page, and "picker" stays even in the popup.
test.each([
  ['page', single, 'dada', 'shunfeng', 'shunfeng'],
  ['page', single, 'dada', 'dada', 'dada'],
  ['popup', several, 'dada', 'shunfeng', 'dada shunfeng'],
  ['popup', several, 'dada shunfeng', 'dada', 'shunfeng'],
  ['page', several, 'dada shunfeng', 'oneself', 'oneself'],
  ['page', several, 'oneself', 'dada', 'dada'],
  ['page', several, 'dada', 'rider', 'rider'],
  ['page', several, 'oneself', 'oneself', 'oneself'],
  ['popup', several, 'oneself', 'oneself', ''],
  ['popup', several, 'picker', 'picker', 'picker'],
] as const)('%s, %o: %s ticked, a tap on %s leaves %s', (view, setting, before, tapped, after) => {
  const groups = [group('normal', 'dada shunfeng'), group('hand', 'rider oneself picker')]
  const all = groups.flatMap(({ items }) => items)
  for (const each of all) each.is_checked = before.split(' ').includes(each.tag)
  toggle(
    groups,
    all.find(({ tag }) => tag === tapped)!,
    setting,
    styles[view],
  )
  expect(ticked(groups)).toBe(after)
})

test('riders who pick their orders go with providers; of errand providers one is called', () => {
  const groups = [group('', 'dada rider+ oneself vmzb vmzb')]
  const [dada, rider, oneself, errand, other] = groups[0]!.items
  const tap = (each?: DispatchEntry) => toggle(groups, each!, several, rowStyle)
  // The order of the taps matters: "dada" replaces "oneself", "rider+" and the first "vmzb" join
  // it, and the second "vmzb" replaces only the first.
  for (const each of [oneself, dada, rider, errand, other]) tap(each)
  // Two entries share the tag "vmzb", so the ticks are compared by position and not by tag.
  expect([dada, rider, oneself, errand, other].map((each) => each!.is_checked)).toEqual([
    true,
    true,
    false,
    false,
    true,
  ])
})

test('all of a group are ticked but who can’t be called, and unticked again', () => {
  const groups = [group('normal', 'dada8 uupt! shunfeng9 bingex9'), group('hand', 'oneself')]
  // An empty account rules out "bingex" although it has a price of 9, just as the failure rules
  // out "uupt".
  groups[0]!.items[3]!.code = 8100
  groups[1]!.items[0]!.is_checked = true
  toggleGroup(groups, groups[0]!)
  // "oneself" in the other group loses its tick. The group counts as fully ticked although two of
  // its entries are not, which is why the next toggle clears it.
  expect([ticked(groups), isAllChecked(groups, groups[0]!)]).toEqual(['dada shunfeng', true])
  toggleGroup(groups, groups[0]!)
  expect(ticked(groups)).toBe('')
})

/**
 * `def_checked: 2` goes by the lowest price. The next two settings call several companies at once:
 * of 12, 8 and 9 yuan the first takes 8 and 9, the second takes all three.
 */
const cheapest = { def_checked: 2 }
const twoCheapest = { delivery_mode: 2, def_checked: 2, multi_delivery: 1 }
const all = { delivery_mode: 3, def_checked: 4, multi_delivery: 1 }

/**
 * The chosen tags stand in the order of `preselect`'s result: by price for "uupt gdps dada", at 8,
 * 9 and 12 yuan. Of two equal prices the one earlier in the list wins, so "uupt" comes before
 * "gdps" at 8.
 */
const choices: [view: keyof typeof styles, setting: DispatchSetting, providers: string, chosen?: string][] = [
  ['page', {}, 'dada12 uupt8', 'dada'],
  ['page', cheapest, 'dada12 uupt8 gdps8', 'uupt'],
  ['page', twoCheapest, 'dada12 uupt8 gdps9', 'uupt gdps'],
  ['page', all, 'dada12 uupt8 shunfeng! gdps9', 'uupt gdps dada'],
  // Numbers may come as text.
  ['page', { delivery_mode: '1', def_checked: '2' }, 'dada12 uupt8', 'uupt'],
  // `undefined` means: wait for more prices. Prices that can't change the choice aren't waited for.
  ['page', {}, 'dada12 uupt?', 'dada'],
  ['page', {}, 'dada? uupt8', undefined],
  ['page', cheapest, 'dada12 uupt?', undefined],
  // Own riders are chosen if no company has a price. On the page, "rider+" also wins with the lowest price.
  ['page', cheapest, 'dada12 rider5', 'dada'],
  ['page', cheapest, 'dada12 rider+5', 'rider'],
  ['popup', cheapest, 'dada12 rider+5', 'dada'],
  ['page', {}, 'dada! rider5', 'rider'],
  ['page', cheapest, 'dada! uupt!', ''],
  // The popup ticks the first entry that hasn't failed, even one without a price.
  ['popup', {}, 'dada! oneself uupt8', 'oneself'],
  ['popup', {}, 'dada? uupt8', undefined],
]
test.each(choices)('%s, %o: of %s the merchant usually calls %s', (view, setting, providers, chosen) => {
  const groups = [group('normal', providers)]
  // The optional chaining keeps two outcomes apart: `undefined` while prices are awaited, and an
  // empty text when the choice is final but nobody can be called.
  expect(
    preselect(groups, setting, styles[view])
      ?.map(({ tag }) => tag)
      .join(' '),
  ).toBe(chosen)
})

test('an empty account is no usual choice: only a recharge helps', () => {
  const groups = [group('normal', 'dada8 uupt9')]
  groups[0]!.items[0]!.code = 8100
  expect(preselect(groups, cheapest, rowStyle)).toEqual([groups[0]!.items[1]])
})

test('who was called already, and the merchant’s own ways, are no usual choice', () => {
  const groups = [group('normal', 'dada8 uupt9'), group('hand', 'gdps1')]
  groups[0]!.items[0]!.status = 'delivery'
  // Neither lower price counts: 8 belongs to a company that was already called and 1 to the "hand"
  // group, so 9 is the lowest that remains.
  expect(preselect(groups, cheapest, columnStyle)).toEqual([groups[0]!.items[1]])
  // Besides returning its choice, `preselect` writes the label for the lowest price into the
  // chosen entry.
  expect(groups[0]!.items[1]!.logistic_label).toBe('最便宜')
})

// With the same setting and texts, a plain "dada?" holds the choice back; being called already or
// having type 4 lifts that wait.
test.each([{ status: 'delivery' }, { type: 4 }])('the popup does not wait for the price of %o', (own) => {
  const groups = [group('normal', 'dada? uupt8')]
  Object.assign(groups[0]!.items[0]!, own)
  preselect(groups, {}, columnStyle)
  // In the popup `preselect` sets the ticks itself, so they are read from the groups and its
  // result is ignored.
  expect(ticked(groups)).toBe('uupt')
})

test('the popup skips recommended providers when none has a price', () => {
  const groups = [group('recommend', 'dada! uupt!'), group('normal', 'shunfeng9')]
  preselect(groups, {}, columnStyle)
  expect(ticked(groups)).toBe('shunfeng')
})

// The third column is ticked before `preselect` runs. With one call allowed, "dada" at 12 stays
// although "uupt" costs 8; with several, the two cheapest are added to it.
test.each<[string, DispatchSetting, string, string]>([
  ['one dispatch calls one provider', cheapest, 'dada', 'dada'],
  ['ticks add up', twoCheapest, 'dada', 'dada uupt gdps'],
  ['nobody joins what goes out alone', twoCheapest, 'oneself', 'oneself'],
])('beside ticks that stand: %s', (_rule, setting, before, after) => {
  const groups = [group('normal', 'dada12 uupt8 gdps9 oneself')]
  groups[0]!.items.find(({ tag }) => tag === before)!.is_checked = true
  preselect(groups, setting, columnStyle)
  expect(ticked(groups)).toBe(after)
})

test('who keeps silent is not waited for for ever', () => {
  const groups = [group('', 'dada? uupt9 gdps8')]
  // The last argument ends the waiting: "dada" is passed over and the lowest known price, 8,
  // decides.
  expect(preselect(groups, cheapest, rowStyle, true)).toEqual([groups[0]!.items[2]])
  for (const style of Object.values(styles)) {
    // Without a price rule the first entry would be chosen; as it is silent, the next one with a
    // price takes its place in both views.
    expect(preselect([group('', 'dada? uupt9')], {}, style, true)).toMatchObject([{ tag: 'uupt' }])
  }
})
