import type { CardFont, CardSize, GreetingCardItem, GreetingCardSettings } from '@/types/printer'

type Settings = Partial<GreetingCardSettings>

/** A text on the card on screen. */
export interface PlacedText {
  key: number
  item: GreetingCardItem
  /** Its top within the content area, in pixels of the screen. */
  y: number
}

/** Pixels of a millimetre at the card's own scale. */
export const mmToPxRatio = 3.7794

/** Between the texts of a half card and its fold, in pixels of the screen. */
const FOLD_GAP = 26

const round = (value: number) => Math.round(value * 100) / 100

/** The card as wide as `room`; nothing while it has no size. */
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

/** How a text is aligned among all of the card. */
export function getTextAlign({ text_align, is_right }: GreetingCardItem, index: number, count: number) {
  if (count > 1 && Number(is_right)) return 'right'
  if (text_align) return text_align
  if (count > 1 && index === 0) return 'left'
  return count > 2 && index === count - 1 ? 'right' : 'justify'
}

/** The texts as the service prints them, from top to bottom. */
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

/** The margins that come with another style. */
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

/** Which margin keeps a half card's texts off its other half, and along which side of the card. */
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

/** What comes with a ready-made size; one of the merchant's own starts as a whole card. Half a card stays just that. */
export function sizeOf({ value, extra_data }: CardSize, former: Settings = {}): Settings {
  const size = { width: extra_data?.width || 90, height: extra_data?.height || 140 }
  const half = halves[Number(former.style)]
  if (Number(value) <= 0) return { ...size, style: 1, ...(half && marginsOf({ style: 1 })) }
  if (!half) return size
  const [margin, side] = half
  const grown = (Number(size[side]) - (Number(former[side]) || 0)) / 2
  return { ...size, [margin]: Math.max(0, (Number(former[margin]) || 0) + grown) }
}

export function fontsOf(fonts: CardFont[] | Record<string, CardFont> = {}) {
  const entries = Array.isArray(fonts) ? fonts.map((font) => ['', font] as const) : Object.entries(fonts)
  return entries.map(([key, { text, name, value, family, url }]) => ({
    text: text || name || '',
    value: key || value || family || '',
    url,
  }))
}

/** A font's name in a style, where it may hold any sign. */
export const faceOf = (font?: string) => (font ? JSON.stringify(font) : undefined)
