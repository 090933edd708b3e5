/**
 * Makes an element a button for keyboard and screen readers, but only while it can be tapped:
 * `v-bind="asButton(isLink)"`.
 */
export const asButton = (canTap: unknown) => (canTap ? { role: 'button', tabindex: 0 } : {})
