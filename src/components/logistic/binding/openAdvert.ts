/*
 * Shows an advert in a popup of its own and keeps one mark per provider in `service`, which
 * decides whether it appears again.
 */
import Advert from '@/components/kit/Advert.vue'
import { level } from '@/styles/tokens'
import type { LogisticAdvert } from '@/types/logistic'
import { Popup } from '@/utils/popup'
import { service } from '@/utils/service'

/** Shows a courier company's advert until it has been tapped or closed once. `open` follows its link. */
export function openAdvert(
  { link_url, image_url }: LogisticAdvert = {},
  tag: string,
  open: (link: string) => void,
) {
  // Read anew at each use, so that marks set while the popup is open aren't overwritten.
  const marks = () => service.getAdvert() as Record<string, string | number>
  if (!link_url || Number(marks()[tag]) === 1) return
  // The mark is set before the link is followed, so leaving the page can't lose it.
  const answered = (then = () => {}) => {
    service.setAdvert({ ...marks(), [tag]: 1 })
    popup.destroy()
    then()
  }
  const popup = Popup.new({
    component: Advert,
    options: { info: { thumb: image_url } },
    events: { check: () => answered(() => open(link_url)), close: () => answered() },
    position: 'center',
    background: 'transparent',
    zIndex: level.sheet,
  })
  popup.show()
}
