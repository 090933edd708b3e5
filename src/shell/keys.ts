/** Rows and cards that can be tapped have a role and `tabindex`: for the keyboard they are buttons like any other. */
export function tapByKey() {
  document.addEventListener('keydown', (event) => {
    const { key, target } = event
    if (!['Enter', ' '].includes(key) || !(target instanceof HTMLElement)) return
    if (!target.matches('[role][tabindex="0"]:not(button, input, textarea, a, [contenteditable])')) return
    // A space would scroll the page.
    event.preventDefault()
    if (!event.repeat) target.click()
  })
}
