import type { ScoreBand } from '@/types/reviews'

interface Band {
  value: ScoreBand
  name: string
  stars: string
  /** What the reply generator is asked for, where the service doesn't say. */
  prompts: string[]
}

/** In the order in which the service lists its suggestions. */
export const bands: Band[] = [
  {
    value: 2,
    name: '差评',
    stars: '1-2星',
    prompts: ['写一个差评回复内容', '写一个团购差评回复', '生成外卖评价差评回复'],
  },
  {
    value: 3,
    name: '中评',
    stars: '3星',
    prompts: ['写一个评价回复内容', '写一个团购中评回复', '生成外卖评价中评回复'],
  },
  {
    value: 5,
    name: '好评',
    stars: '4-5星',
    prompts: ['写一个好评回复内容', '写一个团购好评回复', '生成外卖评价好评回复'],
  },
]
