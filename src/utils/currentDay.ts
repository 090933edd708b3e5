import { ref } from 'vue'

const startOfDay = () => new Date().setHours(0, 0, 0, 0)

/**
 * When the current day began, in milliseconds. Many shops leave a phone on overnight: what is loaded for "今日", or names
 * days, is loaded again when this changes.
 */
export const currentDay = ref(startOfDay())

export const followDay = () => void (currentDay.value = startOfDay())
