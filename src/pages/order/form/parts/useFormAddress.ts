import { useMapAddress, type StartPlace } from '@/components/map/useMapAddress'
import { useMap } from '@/composables/map/useMap'
import { noPlace, useOrderFormStore } from '@/store/modules/orderForm'
import type { FormShop, HistoryCustomer } from '@/types/orderForm'
import { splitPhone } from '@/utils/phone'
import { agreeToOther } from './lostOrder'
import type { useFormShop } from './useFormShop'

/** The place to which the courier goes, without the house number. */
export function useFormAddress({ shown, pickShop }: ReturnType<typeof useFormShop>) {
  const form = useOrderFormStore()
  const { mapFields, pointOf } = useMap()
  const { mapAddressSelector } = useMapAddress()

  const hasPoint = () => !!pointOf(form.getForm)

  /**
   * An order has coordinates in two systems (see `Place`), but a chosen place has one pair only. The other pair is
   * emptied: it would still lead the courier to the former place.
   */
  function setPlace({ name, longitude, latitude }: StartPlace) {
    form.takeFields({
      ...noPlace,
      address: form.getForm.address,
      map_address: name ?? '',
      [mapFields.value.longitude]: Number(longitude) || 0,
      [mapFields.value.latitude]: Number(latitude) || 0,
    })
  }

  function placeOf(shop: FormShop): StartPlace {
    const point = pointOf(shop)
    return { name: Number(shop.id) > 0 ? shop.address : '', longitude: point?.lng, latitude: point?.lat }
  }

  /** The map opens at the customer's place, or at the shop's if that is unknown. */
  function startPlace(): StartPlace {
    const point = pointOf(form.getForm)
    const place = point
      ? { name: form.getForm.map_address, longitude: point.lng, latitude: point.lat }
      : placeOf(shown.value)
    return { ...place, map_address: place.name, code: shown.value.city }
  }

  /** All data of the former customer must go, or the courier would call or visit the wrong person. */
  function takeCustomer({ id: _id, ...customer }: HistoryCustomer) {
    const { longitude, latitude } = mapFields.value
    form.takeFields({
      ...customer,
      ...splitPhone(customer.phone),
      ...noPlace,
      map_address: customer.map_address ?? '',
      address: customer.address ?? '',
      real_name: customer.name ?? '',
      [longitude]: Number(customer[longitude] || customer.longitude) || 0,
      [latitude]: Number(customer[latitude] || customer.latitude) || 0,
    })
  }

  async function chooseAddress() {
    const chosen = await mapAddressSelector({ address: startPlace(), hasHistory: true })
    if (!chosen.phone) return setPlace(chosen)
    const customer = chosen as HistoryCustomer
    await agreeToOther(customer)
    takeCustomer(customer)
  }

  let pickupShop: number | undefined
  /** For take-goods orders: lets the user choose another shop from which the courier fetches the goods. */
  async function choosePickupShop() {
    const shop = await pickShop(pickupShop)
    pickupShop = shop.id
    setPlace(placeOf(shop))
    const phone = splitPhone(shop.mobile)
    // The former customer's name and house number don't belong to the shop.
    const isOther = form.getForm.phone && form.getForm.phone !== phone.phone
    Object.assign(form.getForm, phone, { address: '' }, isOther && { real_name: '' })
  }

  return {
    hasPoint,
    setPlace,
    /** Uses the shop on show as the address. */
    setShop: () => setPlace(placeOf(shown.value)),
    chooseAddress,
    choosePickupShop,
  }
}
