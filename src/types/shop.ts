/** One of the merchant's shops (门店), from which orders are sent. */
export interface ShopDetail {
  /** 0: not saved yet. In selection lists 0 stands for all shops, or for an automatic choice. */
  id: number
  title: string
  /** Short name, for bars and pickers. */
  title_simple?: string
  mobile: string
  /** Code of the city, as the service's city lists give it. */
  city: string
  /** Name of the place chosen on the map. */
  address: string
  address_detail: string
  /** 1: the position was taken from a map on the GCJ-02 system. */
  use_gcj02: 0 | 1
  /** The position in Baidu coordinates; the fields with `gcj02` have it in the GCJ-02 system. */
  longitude: number
  latitude: number
  gcj02_longitude: number
  gcj02_latitude: number
}

/** One page of a list of shops. */
export interface ShopPage {
  data: ShopDetail[]
  total: number
  isLast: boolean
}

/** The accounts for aggregated delivery that refused a shop's new address. */
export interface ShopSaved {
  data?: { tag: string; name: string; msg: string }[]
}

/** 1: the shop is linked to an online shop, or to a courier company. */
export interface ShopBinding {
  bind_channel?: number | string
  bind_logistic?: number | string
}
