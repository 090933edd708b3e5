const steps: (() => void)[] = []

/** A store with data of the merchant passes a function that deletes them. It runs at logout and merchant switch. */
export function onMerchantEnd(forget: () => void) {
  steps.push(forget)
}

/** Empties all stores of the merchant's data. */
export const forgetMerchant = () => steps.forEach((forget) => forget())
