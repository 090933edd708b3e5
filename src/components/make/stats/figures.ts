import type { Figure } from '@/components/kit/figure'
import { toYuan } from '@/utils/money'

type Num = number | string

const HOUR = 3600

export const countFigure = (title: string, value?: Num): Figure => ({ title, value, unit: '单' })

/** Average time that a maker needs for an order. */
export function timeFigure(seconds: Num = 0): Figure {
  const time = Math.max(0, Number(seconds))
  const [unit, length] = time < HOUR ? ['分钟', 60] : ['小时', HOUR]
  return { title: '平均制作时长', value: time && (time / length).toFixed(1), unit }
}

/** `digits`: fixed number of decimals. Without it only as many as the amount has. */
export function moneyFigure(title: string, fen: Num = 0, digits?: number): Figure {
  const yuan = Math.max(0, toYuan(fen))
  return { title, value: yuan && digits ? yuan.toFixed(digits) : yuan, unit: '元' }
}
