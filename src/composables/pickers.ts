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

/* Each function here asks the user for one answer. If the user leaves without one, it rejects with the way
   they left, like every sheet. No message is needed, and the handler that awaits the answer ends there. */

interface Question {
  title?: string
  /** By default the sheet lies above all others. */
  zIndex?: number
}

/** Shows a component in a sheet and waits for `event`, which carries the answer. */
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
  /** A list of labels, whose index is the key, or a record of keys and labels. */
  itemData: string[] | Record<Key, string>
  value?: Key
  /** Key of the entry that is marked as recommended. */
  recommend?: Key
  /** A list of more than ten labels gets a search bar. */
  showSearch?: boolean
  placeholder?: string
}

/** Lets the user choose one entry of a list. */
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
  /** False: without the line "全选". */
  isAll?: boolean
}

/** Lets the user tick any number of rows, and returns their values. */
export async function pickMany<Row extends object>({
  title = '请选择',
  zIndex,
  ...options
}: SomeOfMany<Row>) {
  // While another page is open, the sheet and its ticks wait with their own page.
  const place = { id: 'page-popup', zIndex } as const
  return (await ask<[Key[]]>('confirm', { component: CheckboxGroup, options, ...place, ...header(title) }))[0]
}

interface Search extends CustomListProps {
  /** Path on the service that returns the rows page by page. */
  url?: string
  /** Without `url`: the rows to search in, and the field that is searched. */
  listData?: object[]
  filterKey?: string
}

/** Lets the user search for one of many rows, on a screen of its own. */
export async function searchRow<Row extends object>(options: Search) {
  const component = () =>
    options.url ? import('@/components/kit/CustomList.vue') : import('@/components/kit/LocalCustomList.vue')
  const popup = { component, options: { ...options }, position: 'right', zIndex: level.drawer } as const
  return (await ask<[Row]>('selected', popup))[0]
}

/** Lets the user pick a first and a last day, as "2026-03-01"; `value` takes an earlier answer. */
export async function pickDays(limits: { maxDays?: number; value?: string[]; zIndex?: number } = {}) {
  const { maxDays, value = [], zIndex } = limits
  const options = { range: true, zero: true, maxDays, value: value.map((day) => day.split('-')) }
  const component = () => import('@/components/kit/QvrCalendar.vue')
  const days = await ask<DayParts[]>('select', { component, options, zIndex, ...header('选择日期') })
  return days.map(dayOf) as [string, string]
}

interface Wheel {
  title?: string
  /** The value at the start: "2026-03-01" or "08:30"; by default today or midnight. */
  value?: string
}

interface Wheels {
  steps: Wheel[]
  /** By default the years 2000 to 2099, or for times the whole day. */
  min?: string
  max?: string
  zIndex?: number
}

/** Adds the missing zero: the service also writes times as "8:30". */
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
  /** The whole date, such as "2026-03-01". */
  text: string
}

function readDate(text: string): PickedDate {
  const [year, month, day] = text.split('-').map(Number)
  return { year, month, day, text }
}

/** Lets the user pick a day with wheels. */
export async function pickDate({ title, value, ...wheels }: Wheel & Omit<Wheels, 'steps'> = {}) {
  const [day] = await spin('date', { steps: [{ title, value }], ...wheels })
  return readDate(day!)
}

/** Lets the user pick two days with wheels, one after the other. The second can't be before the first. */
export async function pickDateRange(wheels: Wheels) {
  return (await spin('date', wheels)).map(readDate)
}

/** Lets the user pick a time with wheels, as "08:30". */
export async function pickTime({ title, value, ...wheels }: Wheel & Omit<Wheels, 'steps'> = {}) {
  return (await spin('time', { steps: [{ title, value }], ...wheels }))[0]!
}

/** Lets the user pick two times with wheels, one after the other. The second may be before the first. */
export const pickTimeRange = (wheels: Wheels) => spin('time', wheels)

interface TextQuestion extends Question {
  value?: string
  placeholder?: string
  /** Toasted if the text is empty. Without it, an empty text is a valid answer. */
  required?: string
  /** "page-popup": while another page is open, the half-written text waits with its own page. */
  id?: PopupOptions['id']
  /** Called while typing, for callers that keep a half-written text. */
  onInput?: (typed: string) => void
}

/** Asks for a text of several lines. */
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

/** Lets the user choose one of a few actions, and returns its entry. */
export async function actionSheet<Item extends { text: string; highlight?: boolean }>(sheet: {
  title?: string
  items: Item[]
  zIndex?: number
}) {
  const { title, items, zIndex } = sheet
  const component = () => import('@/components/kit/ActionSheet.vue')
  // Sheets have a minimum height: the entries stand at the bottom, and the rest of the background is
  // transparent, so that the page above them stays visible.
  const background =
    'linear-gradient(var(--qvr-surface) 0 0) bottom / min(100%, var(--qvr-content-w)) 3rem no-repeat'
  const [index] = await ask<[number]>('choose', { component, options: { title, items }, zIndex, background })
  return items[index]!
}

/** Lets the user choose one of a few options with explanations. */
export async function openSelector<Option extends SelectorOption>(question: {
  title: string
  /** The option that is selected at first. */
  value?: string | number
  options: Option[] | Record<string | number, Option>
  /** Returns whether the choice was saved. If it wasn't, the sheet stays open for another choice. */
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
  /** Name of a built-in grid. It is also reported with each choice, for the usage statistics of `page`. */
  type?: string
  page?: string
  /** The choice at the start, or a setting whose `value` is to be chosen. */
  option?: GridChoice
  /** The entries of the grid, in place of a built-in one. */
  options?: GridEntry[]
  agreement?: { recharge_protocol_url?: string; title?: string }
}

/** Lets the user choose one of a few values, or type another one, which isn't checked. */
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
