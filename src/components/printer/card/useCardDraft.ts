import { onScopeDispose, ref } from 'vue'
import { onMerchantEnd } from '@/store/merchant'
import type { GreetingCardSettings } from '@/types/printer'
import { onThisPage } from '@/utils/layers'
import type { PlacedText } from './cardLayout'

const newDraft = () => ({
  form: ref<Partial<GreetingCardSettings>>({ font_size: 6 }),
  /** The form as it was last loaded or saved, which tells what the user has changed. */
  stored: {} as Partial<GreetingCardSettings>,
  /** The stored layout and the order's texts have been filled in. */
  isFilled: false,
  number: ref<number | string>(1),
  texts: ref<PlacedText[]>([]),
  /** Until one text is moved, all stand together in the middle of the card, however long they are. */
  isStacked: ref(false),
  is_move: ref(false),
  /** Unfinished input, by the key of its text; 0 is a new text. */
  typing: new Map<number, string>(),
})
export type CardDraft = ReturnType<typeof newDraft>

/** The draft of the card opened last, until that card is printed or the user steps back. */
let kept: { of: string; draft: CardDraft } | undefined
onMerchantEnd(() => (kept = undefined))

/**
 * A card that is being arranged. If a notice leads the user to another page, the card is unchanged when it is
 * opened again. Stepping back from the card drops the draft.
 */
export function useCardDraft(of: string) {
  if (kept?.of !== of) kept = { of, draft: newDraft() }
  const { draft } = kept
  /** Drops only this draft: a print request can be answered late, when another card is open. */
  const end = () => {
    if (kept?.draft === draft) kept = undefined
  }
  const isHere = onThisPage()
  onScopeDispose(() => isHere() && end())
  return { draft, end }
}
