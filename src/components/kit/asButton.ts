/** What can be tapped only at times is a button then, for keyboard and readers too: `v-bind="asButton(isLink)"`. */
export const asButton = (canTap: unknown) => (canTap ? { role: 'button', tabindex: 0 } : {})
