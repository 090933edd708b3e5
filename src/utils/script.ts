function append(address: string, loaded: () => void, failed: () => void) {
  const script = document.createElement('script')
  script.src = address
  script.onload = loaded
  script.onerror = failed
  document.body.append(script)
}

/**
 * Adds the script of another company, such as a map platform. Its library is ready when it calls `onApiLoaded`, which
 * the address may name as callback, or when a second script, which the first writes into the page, has loaded.
 */
export function load(address: string) {
  return new Promise<void>((resolve, reject) => {
    if (!address) return reject()
    Object.assign(window, { onApiLoaded: () => resolve() })

    const write = document.write
    const settle = (end: () => void) => () => {
      document.write = write
      end()
    }
    document.write = (...texts: string[]) => {
      const written = texts.join('').match(/src="(.*)"/s)?.[1]
      if (written) append(written, settle(resolve), settle(reject))
    }
    append(address, () => {}, reject)
  })
}

/** The modules of a folder by file name. `modules` is the result of `import.meta.glob` with `eager`. */
export function importAll(modules: Record<string, { default?: unknown }>, exclude: string[] = []) {
  return Object.fromEntries(
    Object.entries(modules)
      .map(
        ([path, module]) => [path.slice(path.lastIndexOf('/') + 1, path.lastIndexOf('.')), module] as const,
      )
      .filter(([name]) => !exclude.includes(name))
      .map(([name, module]) => [name, module.default ?? module]),
  )
}
