/** What is there or on its way. */
const files = new Map([[import.meta.url, Promise.resolve()]])
// The page itself names these.
for (const { href } of document.querySelectorAll<HTMLLinkElement>('[rel=stylesheet]')) {
  files.set(href, Promise.resolve())
}

/**
 * The build puts it in the place of vite's helper, which runs before each import(). Until Chromium 156 a module whose
 * file was lost on the way stays lost until the page is loaded anew, and so does whatever imports it. So the files come
 * first, which may fail and be tried again; the import() then finds them in the browser's cache.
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
  // Only what was read to its end is in the cache.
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
