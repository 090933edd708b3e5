import type { SettingValue } from '@/types/setting'

/** When couriers are called: by hand, automatically, when nobody takes the order, or with one tap. */
export type SendModeType = 'hand' | 'auto' | 'other' | 'quick'

export interface ModeOption {
  name: string
  value: number
}
export interface ModeOptionGroup {
  name: string
  field: 'checked' | 'interval_time'
  options: ModeOption[]
}
export interface SendModeEntry extends ModeOption {
  tips: string
  children?: ModeOptionGroup[]
}

export const MODE_ONE = 1
export const MODE_AT_ONCE = 2
export const MODE_IN_TURN = 3

export const MULTI_OPTION_FIRST = 1
export const MULTI_OPTION_SECOND = 2
export const MULTI_OPTION_THIRD = 3
export const MULTI_OPTION_ALL = 4

export const MULTI_OPTIONS: ModeOption[] = [
  { value: MULTI_OPTION_FIRST, name: '最便宜的第一个配送' },
  { value: MULTI_OPTION_SECOND, name: '最便宜的前二个配送' },
  { value: MULTI_OPTION_THIRD, name: '最便宜的前三个配送' },
  { value: MULTI_OPTION_ALL, name: '所有配送' },
]

/** `value` is in minutes. */
export const INTERVAL_OPTIONS: ModeOption[] = [1, 2, 5, 10].map((value) => ({
  value,
  name: `每隔 ${value} 分钟`,
}))

const ticked = (options: ModeOption[]): ModeOptionGroup => ({ name: '默认选中', field: 'checked', options })
const limit: ModeOptionGroup = { name: '配送限制', field: 'checked', options: MULTI_OPTIONS }
const interval: ModeOptionGroup = { name: '间隔时间', field: 'interval_time', options: INTERVAL_OPTIONS }

const atOnce = { value: MODE_AT_ONCE, name: '同时发单', tips: '将选择的多个配送进行同时发单' }
const inTurn = { value: MODE_IN_TURN, name: '多选发单', tips: '每隔几分钟按配送费由低到高依次发单' }

/** For dispatch by hand: these options decide what is ticked first. Staff can still change that. */
export const MODE_HAND_OPTIONS: SendModeEntry[] = [
  {
    value: MODE_ONE,
    name: '选择一个',
    tips: '每次配送下单时只选择一个配送',
    children: [
      ticked([
        { value: 1, name: '第一个配送' },
        { value: 2, name: '最便宜的配送' },
      ]),
    ],
  },
  { ...atOnce, children: [ticked(MULTI_OPTIONS)] },
  { ...inTurn, children: [ticked(MULTI_OPTIONS), interval] },
]

export const MODE_AUTO_OPTIONS: SendModeEntry[] = [
  { value: MODE_ONE, name: '发最便宜', tips: '从选择的多个配送中选择最便宜的一个配送' },
  { ...atOnce, children: [limit] },
  { ...inTurn, children: [limit, interval] },
]

export const modeTypeOptionsMap: Record<SendModeType, SendModeEntry[]> = {
  hand: MODE_HAND_OPTIONS,
  quick: MODE_AUTO_OPTIONS,
  auto: MODE_AUTO_OPTIONS,
  other: MODE_AUTO_OPTIONS,
}

/** The option with a setting's value. A missing setting gives no option, not the one with value 0. */
export const getModeTypeOptionByVal = <Option extends ModeOption>(options: Option[], value?: SettingValue) =>
  options.find((option) => option.value === Number(value ?? NaN))
