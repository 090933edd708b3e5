/*
 * Checks the date functions with fixed days, so the results don't depend on when the tests run.
 * Periods come first, then the month grid, the picking of a range, its length, the conversion into
 * parts and the lunar texts.
 */
import { describe, expect, it } from 'vitest'
import { dayOf, isTooLong, lunarOf, moveMonth, partsOf, rangeOf, tapDay, weeksOf } from './calendar'

describe('ranges of the date filter', () => {
  // Months are counted from their first day, so 31 March 2024 leads to 1 February and not to a day
  // that February lacks. Three months include the current one: from 28 February 2026 they go back
  // to 1 December.
  it.each([
    ['cur_month', '2026-03-15', '2026-03-01', '2026-03-15'],
    ['last_month', '2026-03-15', '2026-02-01', '2026-02-28'],
    ['last_month', '2024-03-31', '2024-02-01', '2024-02-29'],
    ['last_month', '2026-01-05', '2025-12-01', '2025-12-31'],
    ['three_months', '2026-03-15', '2026-01-01', '2026-03-15'],
    ['three_months', '2026-02-28', '2025-12-01', '2026-02-28'],
    ['today', '2026-03-01', '2026-03-01', '2026-03-01'],
    ['yesterday', '2026-03-01', '2026-02-28', '2026-02-28'],
    ['something', '2026-03-01', '', ''],
  ])('%s on %s', (code, date, start_time, end_time) => {
    expect(rangeOf(code, date)).toEqual({ start_time, end_time })
  })
})

describe('calendar', () => {
  it('lays a month out in weeks from Sunday', () => {
    const weeks = weeksOf('2026-03')
    expect(weeks[0][0]).toBe('2026-03-01')
    // March 2026 starts on a Sunday, so cell 28 is the 29th. Cell 31 would be the 32nd and stays
    // empty.
    expect(weeks[4].slice(0, 4)).toEqual(['2026-03-29', '2026-03-30', '2026-03-31', ''])
    // 1 May 2026 is a Friday, day 5 of the week, so the first five cells are empty.
    expect(weeksOf('2026-05')[0].slice(4)).toEqual(['', '2026-05-01', '2026-05-02'])
    expect(weeksOf('2024-02').flat().filter(Boolean)).toHaveLength(29)
    expect(moveMonth('2026-01', -1)).toBe('2025-12')
  })

  it('takes the earlier of two taps as the start, and starts anew with the third', () => {
    expect(tapDay([], '2026-03-15')).toEqual(['2026-03-15'])
    expect(tapDay(['2026-03-15'], '2026-03-01')).toEqual(['2026-03-01', '2026-03-15'])
    expect(tapDay(['2026-03-15'], '2026-03-15')).toEqual(['2026-03-15', '2026-03-15'])
    expect(tapDay(['2026-03-01', '2026-03-15'], '2026-03-20')).toEqual(['2026-03-20'])
  })

  it('counts both ends of a range and looks both ways', () => {
    // The 1st and the 30th are 29 days apart but make 30 days with both ends, which is still
    // allowed; the 31st makes 31.
    expect(isTooLong('2026-03-01', '2026-03-30', 30)).toBe(false)
    expect(isTooLong('2026-03-01', '2026-03-31', 30)).toBe(true)
    expect(isTooLong('2026-03-31', '2026-03-01', 30)).toBe(true)
    expect(isTooLong('2020-01-01', '2026-03-01', 0)).toBe(false)
  })

  it('hands days out as parts and takes them back', () => {
    expect(partsOf('2026-03-05', true)).toEqual(['2026', '03', '05'])
    expect(partsOf('2026-03-05', false)).toEqual(['2026', '3', '5'])
    expect(dayOf(['2026', '3', 5])).toBe('2026-03-05')
  })

  // The first day of a lunar month shows the month's name. A leap month has its own name, so it
  // matches no festival in the table. 1 October has no lunar festival and falls back to the solar
  // date.
  it.each([
    ['2026-02-17', '正月', '春节'],
    ['2026-03-03', '十五', '元宵节'],
    ['2026-10-01', '廿一', '国庆节'],
    ['2026-03-08', '二十', ''],
    ['2025-07-25', '闰六月', ''],
  ])('knows the lunar date of %s', (day, text, festival) => {
    expect(lunarOf(day)).toEqual({ text, festival })
  })
})
