import type { CSSProperties } from 'vue'
import type { ModuleChild } from '@/types/ticket'

/** Which options of a line its preview shows, besides the font size. */
export interface Look {
  /** Font sizes in rem. The first one belongs to the option's code 1. */
  sizes?: number[]
  /** Font size in rem for all other codes. */
  otherSize?: number
  weight?: boolean
  align?: boolean
  /** Only given if the line can be coloured: its colour when it isn't red. */
  black?: string
}

const sides = ['left', 'center', 'right'] as const

/** The look of a line in the preview. `--red` is only set if the merchant's printers can print red. */
export function styleOf(line?: ModuleChild, look: Look = {}): CSSProperties {
  const { sizes = [0.7, 1, 1.2], otherSize = 0.7, weight, align, black } = look
  const { font_size, font_weight, font_color, align: side } = line?.properties ?? {}
  return {
    fontSize: `${sizes[Number(font_size) - 1] ?? otherSize}rem`,
    fontWeight: weight && font_weight ? 'bold' : 'normal',
    textAlign: align ? sides[Number(side) - 1] : undefined,
    color: black && Number(font_color) === 2 ? `var(--red, ${black})` : black,
  }
}
