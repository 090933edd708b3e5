/** What a page tells the functions that bind a courier company. Afterwards it must reload itself, with `useFresh`. */
export interface LogisticHost {
  /** Name of the page's component: the prefix of all steps in the statistics. */
  page: string
  /** Name of the page that opened this one, if the statistics count views under that page. */
  openedFrom?: () => string
  /** The merchant's shop for which a courier company is bound. */
  shopId: () => number | string
  /** Contacts the service's support staff. */
  contact: () => unknown
}
