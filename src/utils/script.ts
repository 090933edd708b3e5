function append(address: string, loaded: () => void, failed: () => void) {
  const script = document.createElement('script')
  script.src = address
  script.onload = loaded
  script.onerror = failed
  document.body.append(script)
}

/**
 * Adds a provider's script. Its library is ready when it calls `onApiLoaded`, which its address may name as
 * callback, or when the script that it writes into the page has loaded.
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

/** The modules of a directory by file name, given what `import.meta.glob` with `eager` found there. */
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
