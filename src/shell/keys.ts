/** Lets Enter and Space tap all elements with a role and `tabindex`, such as rows and cards, like real buttons. */
export function tapByKey() {
  document.addEventListener('keydown', (event) => {
    const { key, target } = event
    if (!['Enter', ' '].includes(key) || !(target instanceof HTMLElement)) return
    if (!target.matches('[role][tabindex="0"]:not(button, input, textarea, a, [contenteditable])')) return
    // Otherwise the space key would scroll the page.
    event.preventDefault()
    if (!event.repeat) target.click()
  })
}
