const steps: (() => void)[] = []

/** A store that keeps data of the merchant tells here how to forget it. */
export function onMerchantEnd(forget: () => void) {
  steps.push(forget)
}

/** Empties all stores of the merchant's data. */
export const forgetMerchant = () => steps.forEach((forget) => forget())
