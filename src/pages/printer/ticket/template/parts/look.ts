import type { CSSProperties } from 'vue'
import type { ModuleChild } from '@/types/ticket'

/** Which options of a line its preview follows, besides the size. */
export interface Look {
  /** In rem, by the option's code from 1. */
  sizes?: number[]
  /** For any other code. */
  otherSize?: number
  weight?: boolean
  align?: boolean
  /** The line can be coloured: what it is in when it isn't red. */
  black?: string
}

const sides = ['left', 'center', 'right'] as const

/** The ticket sets `--red` where the merchant's printers can print it. */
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
