import type { CardFont, CardSize, GreetingCardItem, GreetingCardSettings } from '@/types/printer'

type Settings = Partial<GreetingCardSettings>

/** A text with its place on the card on screen. */
export interface PlacedText {
  key: number
  item: GreetingCardItem
  /** Top of the text within the content area, in pixels of the screen. */
  y: number
}

/** Pixels per millimetre when the card is shown in its real size. */
export const mmToPxRatio = 3.7794

/** Distance between the texts of a half card and its fold, in pixels of the screen. */
const FOLD_GAP = 26

const round = (value: number) => Math.round(value * 100) / 100

/** The measures of a card that is drawn `room` pixels wide; undefined while the card has no size. */
export function layCard(settings: Settings, room: number) {
  const scale = round(room / (Number(settings.width) * mmToPxRatio))
  const height = Math.trunc(scale * Number(settings.height) * mmToPxRatio)
  if (!(scale > 0 && height > 0 && Number.isFinite(scale))) return undefined

  const inset = (margin: unknown) => round(scale * mmToPxRatio * (Number(margin) || 0))
  const insets = {
    top: inset(settings.margin_top),
    right: inset(settings.margin_right),
    bottom: inset(settings.margin_bottom),
    left: inset(settings.margin_left),
  }
  const style = Number(settings.style)
  if (style === 2) insets.right = room / 2 + FOLD_GAP
  if (style === 3) insets.left = room / 2 + FOLD_GAP
  if (style === 4) insets.bottom = height / 2 + FOLD_GAP
  if (style === 5) insets.top = height / 2 + FOLD_GAP
  const fold = { 2: 'upright', 3: 'upright', 4: 'level', 5: 'level' }[style]
  return { scale, width: room, height, insets, fold }
}

/** How a text is aligned. Without an alignment of its own, its place among the card's texts decides. */
export function getTextAlign({ text_align, is_right }: GreetingCardItem, index: number, count: number) {
  if (count > 1 && Number(is_right)) return 'right'
  if (text_align) return text_align
  if (count > 1 && index === 0) return 'left'
  return count > 2 && index === count - 1 ? 'right' : 'justify'
}

/** The sizes 1 to 7 of texts in HTML, in pixels. */
const htmlSizes = [10, 13, 16, 18, 24, 32, 48]

/** The size of a text that staff add to a card. The chosen one can be a size of HTML, as the sample text needs it. */
export function addedSize({ font_size, min_font_size, max_font_size }: Settings) {
  const size = Number(font_size) || 0
  const allowed = Math.min(htmlSizes[size - 1] ?? size, Number(max_font_size) || Infinity)
  return Math.max(allowed, Number(min_font_size) || 0)
}

/** The texts as the service wants them for printing, from top to bottom. */
export const printedTexts = (texts: PlacedText[], scale: number): GreetingCardItem[] =>
  texts
    .map(({ item, y }) => {
      const [first, ...lines] = item.text.split('\n')
      return {
        ...item,
        text: first + lines.map((line) => `<div>${line}</div>`).join(''),
        offset: { x: 0, y: round(Math.max(0, y / scale)) },
      }
    })
    .sort((a, b) => a.offset.y - b.offset.y)

const whole = (value: unknown) => Number.parseInt(String(value)) || 0

/** The margins to set when a style is chosen: on a half card they keep the texts off the other half. */
export function marginsOf({ style, width, height, ...margins }: Settings): Settings {
  const side = (Number(width) || 0) / 2
  const level = (Number(height) || 0) / 2
  const { margin_top, margin_right, margin_bottom, margin_left } = margins
  if (Number(style) === 2) return { margin_right: side + whole(margin_right) }
  if (Number(style) === 3) return { margin_left: side + whole(margin_left) }
  if (Number(style) === 4) return { margin_bottom: level + whole(margin_top) }
  if (Number(style) === 5) return { margin_top: level + whole(margin_bottom) }
  return { margin_top: 10, margin_right: 10, margin_bottom: 10, margin_left: 10 }
}

/**
 * A half card is folded, and has texts on one half only. For each such style: the margin that keeps the texts off
 * the other half, and whether the fold halves the card's width or its height.
 */
const halves: Record<
  number,
  | [margin: 'margin_top' | 'margin_right' | 'margin_bottom' | 'margin_left', side: 'width' | 'height']
  | undefined
> = {
  2: ['margin_right', 'width'],
  3: ['margin_left', 'width'],
  4: ['margin_bottom', 'height'],
  5: ['margin_top', 'height'],
}
export const isHalf = (style: unknown) => !!halves[Number(style)]

/**
 * The settings that come with a chosen size. The merchant's own size (0) begins as a whole card; with a
 * ready-made size a half card stays a half card.
 */
export function sizeOf({ value, extra_data }: CardSize, former: Settings = {}): Settings {
  const size = { width: extra_data?.width || 90, height: extra_data?.height || 140 }
  const half = halves[Number(former.style)]
  if (Number(value) <= 0) return { ...size, style: 1, ...(half && marginsOf({ style: 1 })) }
  if (!half) return size
  const [margin, side] = half
  const grown = (Number(size[side]) - (Number(former[side]) || 0)) / 2
  return { ...size, [margin]: Math.max(0, (Number(former[margin]) || 0) + grown) }
}

/** Settings on which each other and the margins depend. */
const shape = ['card_size', 'width', 'height', 'style']

/** The layout `next` with what the user has changed in another one, which was `stored` and is now `edited`. */
export function withChanges(next: Settings, edited: Settings, stored: Settings): Settings {
  const textOf = (settings: Settings, field: string) => String(settings[field as keyof Settings] ?? '')
  const isChanged = (field: string) => textOf(edited, field) !== textOf(stored, field)
  const isReshaped = shape.some(isChanged)
  const isOwn = (field: string) =>
    isChanged(field) || (isReshaped && (shape.includes(field) || field.startsWith('margin_')))
  return { ...next, ...Object.fromEntries(Object.entries(edited).filter(([field]) => isOwn(field))) }
}

export function fontsOf(fonts: CardFont[] | Record<string, CardFont> = {}) {
  const entries = Array.isArray(fonts) ? fonts.map((font) => ['', font] as const) : Object.entries(fonts)
  return entries.map(([key, { text, name, value, family, url }]) => ({
    text: text || name || '',
    value: key || value || family || '',
    url,
  }))
}

/** A font's name for use in CSS, quoted because it may contain any character. */
export const faceOf = (font?: string) => (font ? JSON.stringify(font) : undefined)
