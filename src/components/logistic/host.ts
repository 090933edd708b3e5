/** What the flows that bind a provider need of the page that offers it, and that calls `useFresh`. */
export interface LogisticHost {
  /** The page's component: it begins the names under which steps are counted. */
  page: string
  /** The page from which this one was opened, if that is the one whose views are counted. */
  openedFrom?: () => string
  /** The dispatch shop that is being bound. */
  shopId: () => number | string
  /** Brings the merchant to the service's staff. */
  contact: () => unknown
}
