import type { ScoreBand } from '@/types/reviews'

interface Band {
  value: ScoreBand
  name: string
  stars: string
  /** Requests to the text generator, used if the service sends no suggestions of its own. */
  prompts: string[]
}

/** The order matters: the service sends its suggestions as a list in this order, without naming the scores. */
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
