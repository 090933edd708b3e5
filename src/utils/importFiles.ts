/** Files that are loaded or loading, by address. */
const files = new Map([[import.meta.url, Promise.resolve()]])
// These style sheets are in the page's own HTML.
for (const { href } of document.querySelectorAll<HTMLLinkElement>('[rel=stylesheet]')) {
  files.set(href, Promise.resolve())
}

/**
 * The build replaces vite's helper, which runs before each `import()`, with this function. Until Chromium 156, a module
 * whose file failed to load once can't be imported until the page is reloaded, nor can any module that imports it. So
 * the files are fetched first: a fetch can be repeated, and `import()` then finds them in the browser's cache.
 */
export async function __vitePreload<T>(load: () => Promise<T>, names: string[] = [], importer?: string) {
  await Promise.all(names.map((name) => bring(new URL(name, importer).href)))
  return load()
}

function bring(address: string) {
  let file = files.get(address)
  if (!file) {
    file = address.endsWith('.css') ? addStyles(address) : fetchCode(address)
    files.set(address, file)
    file.catch(() => files.delete(address))
  }
  return file
}

async function fetchCode(address: string) {
  const reply = await fetch(address)
  if (!reply.ok) throw new Error(`${address} answered ${reply.status}`)
  // Only a file that was read completely is in the cache.
  await reply.arrayBuffer()
}

const addStyles = (href: string) =>
  new Promise<void>((resolve, reject) => {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href })
    link.onload = () => resolve()
    link.onerror = () => {
      link.remove()
      reject(new Error(`${href} did not come`))
    }
    document.head.append(link)
  })
