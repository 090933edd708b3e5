/** Steps that empty the stores of the merchant's data; the end of a session runs them. */
export const merchantCleaners: (() => void)[] = []

/** A store that keeps data of the merchant tells here how to forget it. */
export function onMerchantEnd(clean: () => void) {
  merchantCleaners.push(clean)
}
