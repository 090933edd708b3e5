/** A courier whom the user has named for one dispatch. With `id` 0, no certain courier is named. */
export interface Courier {
  /** The courier company's id of the courier, or the text of the courier's scanned code. */
  id: number | string
  name: string
  phone: string
  logistic_tag?: string
}

/** One of the merchant's own riders who could take an order. */
export interface DispatchRider {
  id: number | string
  name: string
  /** First character of the name, shown in place of a picture. */
  first_word: string
  /** Kilometres to the shop. */
  distance: number | string
  /** How many more orders the rider can take. */
  number: number | string
  state: string
}

/** A rider who has delivered orders for the shop before. */
export interface FrequentRider {
  id: number
  name: string
  phone: string
  /** 0: the service has no record of this rider that could be deleted. */
  user_id: number
}

/** The service's explanation of a way of delivery. */
export interface CourierGuide {
  title?: string
  /** May contain HTML: shown through `RichText`. */
  content?: string
  url?: string
}

export interface PayMethod {
  flag: string
  title: string
  /** Names the icon "pay-..." */
  icon: string
  icon_color: string
}
