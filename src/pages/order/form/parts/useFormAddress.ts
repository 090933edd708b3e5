import { useMapAddress, type StartPlace } from '@/components/map/useMapAddress'
import { useMap } from '@/composables/map/useMap'
import { noPlace, useOrderFormStore } from '@/store/modules/orderForm'
import type { FormShop, HistoryCustomer } from '@/types/orderForm'
import { splitPhone } from '@/utils/phone'
import type { useFormShop } from './useFormShop'

/** Where the courier goes, besides the house number. */
export function useFormAddress({ shown, pickShop }: ReturnType<typeof useFormShop>) {
  const form = useOrderFormStore()
  const { mapFields, pointOf } = useMap()
  const { mapAddressSelector } = useMapAddress()

  const hasPoint = () => !!pointOf(form.getForm)

  /** Only one pair of coordinates is known: the other would still lead to the former place. */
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

  /** The map opens at the customer's, else at the shop's. */
  function startPlace(): StartPlace {
    const point = pointOf(form.getForm)
    const place = point
      ? { name: form.getForm.map_address, longitude: point.lng, latitude: point.lat }
      : placeOf(shown.value)
    return { ...place, map_address: place.name, code: shown.value.city }
  }

  /** The phone has to reach this customer and the courier to find this door: nothing of the former one may stay. */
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
    if (chosen.phone) takeCustomer(chosen as HistoryCustomer)
    else setPlace(chosen)
  }

  let pickupShop: number | undefined
  /** The goods are fetched from another shop. */
  async function choosePickupShop() {
    const shop = await pickShop(pickupShop)
    pickupShop = shop.id
    setPlace(placeOf(shop))
    const phone = splitPhone(shop.mobile)
    // A customer's name and house number would not lead to the shop.
    const isOther = form.getForm.phone && form.getForm.phone !== phone.phone
    Object.assign(form.getForm, phone, { address: '' }, isOther && { real_name: '' })
  }

  return {
    hasPoint,
    setPlace,
    /** The shop itself is the address. */
    setShop: () => setPlace(placeOf(shown.value)),
    chooseAddress,
    choosePickupShop,
  }
}
