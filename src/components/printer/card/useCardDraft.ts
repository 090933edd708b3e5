import { onScopeDispose, ref } from 'vue'
import { onMerchantEnd } from '@/store/merchant'
import type { GreetingCardSettings } from '@/types/printer'
import { onThisPage } from '@/utils/layers'
import type { PlacedText } from './cardLayout'

const newDraft = () => ({
  form: ref<Partial<GreetingCardSettings>>({ font_size: 6 }),
  /** The stored layout and the order's words have come into it. */
  isFilled: false,
  number: ref<number | string>(1),
  texts: ref<PlacedText[]>([]),
  /** Until one is moved they stand together in the middle of the card, however long they grow. */
  isStacked: ref(false),
  is_move: ref(false),
  /** What is half written, by the key of its text; 0: a new one. */
  typing: new Map<number, string>(),
})
export type CardDraft = ReturnType<typeof newDraft>

/** Of the card that was opened last, until somebody is done with it. */
let kept: { of: string; draft: CardDraft } | undefined
onMerchantEnd(() => (kept = undefined))

/**
 * A card as it is being arranged. A notice can lead to any page: whoever opens the card again then finds it as it was.
 * Whoever steps back is done with it.
 */
export function useCardDraft(of: string) {
  if (kept?.of !== of) kept = { of, draft: newDraft() }
  const { draft } = kept
  /** It may have been printed, which can be answered late. */
  const end = () => {
    if (kept?.draft === draft) kept = undefined
  }
  const isHere = onThisPage()
  onScopeDispose(() => isHere() && end())
  return { draft, end }
}
