import CheckboxGroup from '@/components/kit/CheckboxGroup.vue'
import GridSelector from '@/components/kit/GridSelector.vue'
import Picker from '@/components/kit/Picker.vue'
import QvrTextarea from '@/components/kit/QvrTextarea.vue'
import Selector, { type SelectorOption } from '@/components/kit/Selector.vue'
import { dayOf, today, type DayParts } from '@/components/kit/calendar'
import type { Key } from '@/components/kit/choices'
import type { CustomListProps } from '@/components/kit/customList'
import type { GridChoice, GridEntry } from '@/components/kit/grids'
import { level } from '@/styles/tokens'
import { openSheet, type PopupOptions } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { useStatistic } from './useStatistic'
import { useSubmit } from './useSubmit'

/*
 * Questions with one answer each. Left without a choice they reject with how, as every sheet does: nobody needs to be
 * told, and the handler that waits ends there.
 */

interface Question {
  title?: string
  /** By default the sheet lies above all others. */
  zIndex?: number
}

/** Shows a component in a sheet and waits for the event that brings the choice. */
const ask = <Answer extends unknown[]>(event: string, popup: PopupOptions) =>
  openSheet<Answer>((sheet) => ({
    showHeader: false,
    ...popup,
    zIndex: popup.zIndex ?? level.dialog,
    events: {
      [event]: (...answer: unknown[]) => sheet.answer(answer as Answer),
      close: () => sheet.close(),
    },
  }))

const header = (title: string) => ({ showHeader: true, showClose: true, titleCenter: true, title })

interface OneOfMany extends Question {
  /** Labels keyed by their position, or a record of key and label. */
  itemData: string[] | Record<Key, string>
  value?: Key
  /** Key of the entry that is marked as recommended. */
  recommend?: Key
  /** A list of more than ten labels gets a search bar. */
  showSearch?: boolean
  placeholder?: string
}

/** One entry of a list. */
export async function pickOne({ title = '请选择', zIndex, ...options }: OneOfMany) {
  const popup = { component: Picker, options, zIndex, ...header(title) }
  const [key, label] = await ask<[Key, string]>('confirm', popup)
  return { key, label }
}

interface SomeOfMany<Row extends object> extends Question {
  options: Row[]
  value?: Key[] | string
  valueKey?: keyof Row & string
  titleKey?: keyof Row & string
  filterKey?: keyof Row & string
  searchPlaceholder?: string
  selectTypeName?: string
  /** Off: no "全选". */
  isAll?: boolean
}

/** Any number of rows; answers with their values. */
export async function pickMany<Row extends object>({
  title = '请选择',
  zIndex,
  ...options
}: SomeOfMany<Row>) {
  // What is ticked waits with its page behind another one.
  const place = { id: 'page-popup', zIndex } as const
  return (await ask<[Key[]]>('confirm', { component: CheckboxGroup, options, ...place, ...header(title) }))[0]
}

interface Search extends CustomListProps {
  /** A path of the service that gives the rows page by page. */
  url?: string
  /** In its place the rows at hand, and the field that is searched. */
  listData?: object[]
  filterKey?: string
}

/** One of many rows, looked up on a screen of its own. */
export async function searchRow<Row extends object>(options: Search) {
  const component = () =>
    options.url ? import('@/components/kit/CustomList.vue') : import('@/components/kit/LocalCustomList.vue')
  const popup = { component, options: { ...options }, position: 'right', zIndex: level.drawer } as const
  return (await ask<[Row]>('selected', popup))[0]
}

/** A first and a last day from the calendar, as "2026-03-01"; `value` takes an earlier answer. */
export async function pickDays(limits: { maxDays?: number; value?: string[]; zIndex?: number } = {}) {
  const { maxDays, value = [], zIndex } = limits
  const options = { range: true, zero: true, maxDays, value: value.map((day) => day.split('-')) }
  const component = () => import('@/components/kit/QvrCalendar.vue')
  const days = await ask<DayParts[]>('select', { component, options, zIndex, ...header('选择日期') })
  return days.map(dayOf) as [string, string]
}

interface Wheel {
  title?: string
  /** Where it starts: "2026-03-01" or "08:30"; by default today or midnight. */
  value?: string
}

interface Wheels {
  steps: Wheel[]
  /** By default the years 2000 to 2099, and the whole day. */
  min?: string
  max?: string
  zIndex?: number
}

/** The service also writes times as "8:30". */
const pad = (text: string) => text.replace(/\b\d\b/g, '0$&')

function spin(kind: 'date' | 'time', { steps, min, max, zIndex }: Wheels) {
  const isDate = kind === 'date'
  const options = {
    kind,
    steps: steps.map(({ title, value }) => ({
      title: title ?? (isDate ? '选择日期' : '选择时间'),
      value: pad(value || (isDate ? today() : '00:00')),
    })),
    min: min || (isDate ? '2000-01-01' : '00:00'),
    max: max || (isDate ? '2099-12-31' : '23:59'),
    rising: isDate,
  }
  return ask<string[]>('confirm', {
    component: () => import('@/components/kit/WheelPicker.vue'),
    options,
    zIndex,
  })
}

export interface PickedDate {
  year: number
  month: number
  day: number
  /** "2026-03-01" */
  text: string
}

function readDate(text: string): PickedDate {
  const [year, month, day] = text.split('-').map(Number)
  return { year, month, day, text }
}

/** A day from wheels. */
export async function pickDate({ title, value, ...wheels }: Wheel & Omit<Wheels, 'steps'> = {}) {
  const [day] = await spin('date', { steps: [{ title, value }], ...wheels })
  return readDate(day!)
}

/** Two days from wheels in two steps; the second can't lie before the first. */
export async function pickDateRange(wheels: Wheels) {
  return (await spin('date', wheels)).map(readDate)
}

/** A time from wheels, as "08:30". */
export async function pickTime({ title, value, ...wheels }: Wheel & Omit<Wheels, 'steps'> = {}) {
  return (await spin('time', { steps: [{ title, value }], ...wheels }))[0]!
}

/** Two times from wheels in two steps; the second may lie before the first. */
export const pickTimeRange = (wheels: Wheels) => spin('time', wheels)

interface TextQuestion extends Question {
  value?: string
  placeholder?: string
  /** Said of an empty text, which then is no answer. */
  required?: string
  /** "page-popup": what is half written waits with the page. */
  id?: PopupOptions['id']
  /** For whoever keeps what is half written. */
  onInput?: (typed: string) => void
}

/** A text of several lines. */
export const askText = ({
  zIndex = level.dialog,
  value = '',
  placeholder,
  required,
  onInput,
  ...sheetOptions
}: TextQuestion) =>
  openSheet<string>((sheet) => {
    let typed = value
    const confirm = () => (typed || !required ? sheet.answer(typed) : $toast(required))
    return {
      ...sheetOptions,
      component: QvrTextarea,
      options: {
        value,
        placeholder,
        autofocus: true,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '确认', class: 'primary', cb: confirm },
        ],
      },
      events: {
        changed(now: string) {
          typed = now
          onInput?.(now)
        },
      },
      showFooter: true,
      zIndex,
    }
  })

/** One of a few actions; answers with the entry itself. */
export async function actionSheet<Item extends { text: string; highlight?: boolean }>(sheet: {
  title?: string
  items: Item[]
  zIndex?: number
}) {
  const { title, items, zIndex } = sheet
  const component = () => import('@/components/kit/ActionSheet.vue')
  // A sheet is never low: the few entries stand at its foot, on a ground that leaves the page above them in view.
  const background =
    'linear-gradient(var(--qvr-surface) 0 0) bottom / min(100%, var(--qvr-content-w)) 3rem no-repeat'
  const [index] = await ask<[number]>('choose', { component, options: { title, items }, zIndex, background })
  return items[index]!
}

/** One of a few options with their explanations. */
export async function openSelector<Option extends SelectorOption>(question: {
  title: string
  /** The current choice. */
  value?: string | number
  options: Option[] | Record<string | number, Option>
  /** Answers whether the choice was saved: the sheet stays for another one until it was. */
  save?: (option: Option) => Promise<boolean>
}) {
  const { title, value, options, save = async () => true } = question
  const { submit } = useSubmit()
  return openSheet<Option>((sheet) => ({
    title,
    component: Selector,
    options: { option: { value }, options },
    events: {
      select: (option: Option) => submit(async () => (await save(option)) && sheet.answer(option)),
    },
    zIndex: level.sheet,
  }))
}

export interface GridQuestion {
  title?: string
  tips?: string
  /** Names a built-in grid, and the click that is reported for the page that asks. */
  type?: string
  page?: string
  /** The current choice, or a setting whose `value` is to be chosen. */
  option?: GridChoice
  /** The grid, in place of the built-in one. */
  options?: GridEntry[]
  agreement?: { recharge_protocol_url?: string; title?: string }
}

/** One of a few values, or another one, which comes as it was typed, unchecked. */
export const openGridSelector = ({ title, page = '', ...question }: GridQuestion) =>
  openSheet<GridChoice>((sheet) => {
    const { moduleClick } = useStatistic(page)
    let choice: GridChoice = {}

    function confirm() {
      const { typeVal } = choice
      if (typeVal !== undefined && Number(typeVal) === 0) return $toast('请选择时间类型')
      sheet.answer(choice)
    }

    return {
      title,
      component: GridSelector,
      options: {
        ...question,
        buttons: [
          { text: '取消', class: 'default', cb: () => sheet.close('cancel') },
          { text: '确认', class: 'primary', cb: confirm },
        ],
      },
      events: {
        select(chosen: GridChoice, type?: string) {
          choice = chosen
          if (type) void moduleClick({ module: `Delivery_${type}` })
        },
        close: () => sheet.close(),
      },
      showFooter: true,
      zIndex: level.sheet + 1,
    }
  })
