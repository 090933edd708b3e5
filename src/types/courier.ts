/** A provider's courier who was named for one dispatch. No `id`: none. */
export interface Courier {
  /** The provider's id of the courier, or what their code holds. */
  id: number | string
  name: string
  phone: string
  logistic_tag?: string
}

/** One of the merchant's own riders who could take an order. */
export interface DispatchRider {
  id: number | string
  name: string
  /** Stands for the rider's picture. */
  first_word: string
  /** Kilometres to the shop. */
  distance: number | string
  /** How many more orders the rider can take. */
  number: number | string
  state: string
}

/** Somebody who has carried orders for a shop before. */
export interface FrequentRider {
  id: number
  name: string
  phone: string
  /** Without one the service keeps no record that could be deleted. */
  user_id: number
}

/** The service's explanation of a provider. */
export interface CourierGuide {
  title?: string
  /** Markup. */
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
