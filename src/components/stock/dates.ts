import type { PickedDate } from '@/composables/pickers'
import { padding } from '@/utils/date'

/** As the stock server has always been sent the day of a document: "2024-03-5 ". */
export const documentDay = ({ year, month, day }: PickedDate) => `${year}-${padding(month)}-${day} `

/** And that of a forecast: "2024-3-5". */
export const forecastDay = ({ year, month, day }: PickedDate) => `${year}-${month}-${day}`
