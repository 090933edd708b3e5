import type { PickedDate } from '@/composables/pickers'
import { padding } from '@/utils/date'

/** The day of a document in the format that the stock server has always been sent: "2024-03-5 ". */
export const documentDay = ({ year, month, day }: PickedDate) => `${year}-${padding(month)}-${day} `

/** The day of a forecast, which the stock server expects in another format: "2024-3-5". */
export const forecastDay = ({ year, month, day }: PickedDate) => `${year}-${month}-${day}`
