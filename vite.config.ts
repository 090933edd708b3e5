import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { getRequestListener } from '@hono/node-server'
import { defineConfig, type Plugin, type Rolldown } from 'vite'
import { iconDrawings } from './scripts/icons.ts'
import { policyHeader } from './scripts/policy.ts'

const port = Number(process.env.PORT || 5173)

/** Serves the demo service from the development server; an edit to it starts it anew. */
function demoService(): Plugin {
  let made: unknown
  let answer: ReturnType<typeof getRequestListener> | undefined
  return {
    name: 'demo-service',
    apply: 'serve',
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        if (!request.url?.startsWith('/demo/')) return next()
        try {
          const { createDemo } = await server.ssrLoadModule('/demo/demo.ts')
          if (made !== createDemo) {
            made = createDemo
            answer = getRequestListener(createDemo().fetch)
          }
          await answer!(request, response)
        } catch (error) {
          next(error)
        }
      })
    },
  }
}

/**
 * What a module reaches without a dynamic import, in one file: many small ones would hold up the first page. `isMeant`
 * picks among them; what these reach comes along.
 */
function oneFile(name: string, entries: string | string[], isMeant = (_id: string) => true) {
  let modules: Set<string> | undefined
  return {
    debugName: name,
    name(id: string, graph: Rolldown.ChunkingContext) {
      if (!modules) {
        // The first of these files holds the build's own helpers too.
        const files = [entries].flat().map((entry) => fileURLToPath(new URL(entry, import.meta.url)))
        modules = new Set([...files, '\0rolldown/runtime.js'])
        for (const known of modules) {
          for (const next of graph.getModuleInfo(known)?.importedIds ?? []) modules.add(next)
        }
      }
      return modules.has(id) && isMeant(id) ? name : null
    },
  }
}

/** The login page starts with the first alone, everybody else with both. */
const firstLoad = [oneFile('index', './index.html'), oneFile('home', './src/router/tables.ts')]
/** The other tab that is open all day, after the frame that it shares with most pages. */
const messages = [
  oneFile('frame', './src/pages/message/index.vue', (id) => !id.includes('/message/')),
  oneFile('messages', './src/pages/message/index.vue'),
]
/** What most areas use: the list of all pages names each page's files, and is itself loaded with the first. */
const shared = { name: 'shared', minShareCount: 10 }
/** What comes after the first page, before anybody waits for it. What several of these reach comes with the first. */
const ahead = [
  // On its own: questions and sheets need it as well, and don't wait for the shell.
  oneFile('focus', './src/components/kit/focus.ts'),
  oneFile('shell', [
    './src/shell/start.ts',
    './src/shell/TipsBar.vue',
    './src/shell/Watermark.vue',
    './src/pages/order/parts/StartUp.vue',
  ]),
  oneFile('cards', [
    './src/components/order/card/useOrderItemActions.ts',
    './src/components/order/goods/OrderGoods.vue',
  ]),
  oneFile('orders', ['./src/pages/order/detail.vue', './src/pages/order/delivery.vue']),
  oneFile('report', './src/pages/report/index.vue'),
  oneFile('my', './src/pages/my/index.vue'),
]

/** Lets the browser compile what the first page needs beside the main thread, instead of piece by piece on it. */
const compileAhead: Plugin = {
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && (file.isEntry || file.name === 'home'))
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
      }
    },
  },
}

/** Whoever is signed in needs the second file too: it comes together with the first instead of after it. */
const preloadHome: Plugin = {
  name: 'preload-home',
  apply: 'build',
  transformIndexHtml(_html, { path, bundle = {} }) {
    const home = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'home')
    if (path !== '/index.html' || home?.type !== 'chunk') return
    const styles = [...(home.viteMetadata?.importedCss ?? [])]
    const links = [
      // Each in the way in which it is asked for later, or it would come twice. A module that is lost stays lost.
      { rel: 'preload', as: 'fetch', crossOrigin: '', href: `./${home.fileName}` },
      ...styles.map((file) => ({ rel: 'preload', as: 'style', crossOrigin: '', href: `./${file}` })),
    ]
    const script = `try {
  if (JSON.parse(localStorage.accountInfo).token)
    for (const link of ${JSON.stringify(links)}) document.head.append(Object.assign(document.createElement('link'), link))
} catch {}`
    // Before the stylesheet, which scripts wait for.
    return [{ tag: 'script', children: script, injectTo: 'head-prepend' }]
  },
}

/** A sheet of vant's names a font on a stranger's server, though it brings the same one along. */
const ownFonts: Plugin = {
  name: 'own-fonts',
  enforce: 'pre',
  transform: {
    filter: { id: /vant.*icon.*\.css$/ },
    handler: (code) => code.replace(/,url\(\/\/.*?\) format\("woff"\)/, ''),
  },
}

/** Code that a bad line kept away can be asked for again: src/utils/importFiles.ts tells how. */
function importFiles(): Plugin {
  const path = fileURLToPath(new URL('./src/utils/importFiles.ts', import.meta.url))
  let isUsed = false
  return {
    name: 'import-files',
    apply: (_config, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
    enforce: 'pre',
    resolveId(id) {
      if (id !== '\0vite/preload-helper.js') return
      isUsed = true
      return path
    },
    buildEnd(error) {
      if (!error && !isUsed) this.error('The helper that vite runs before each import() has another name now')
    },
  }
}

/** The client's build and that of its worker wait for each other, which would be taken for slowness. */
const checks = { bundlerTimings: false }

export default defineConfig(({ isSsrBuild }) => ({
  base: './',
  define: { __VUE_OPTIONS_API__: 'false' },
  plugins: [
    vue(),
    iconDrawings(),
    ownFonts,
    demoService(),
    compileAhead,
    preloadHome,
    importFiles(),
    policyHeader(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Several people work in one checkout: every port has its own caches and builds.
  cacheDir: `node_modules/.vite-${port}`,
  build: {
    outDir: `dist/${port}/${isSsrBuild ? 'server' : 'client'}`,
    emptyOutDir: true,
    target: 'es2022',
    modulePreload: {
      polyfill: false,
      // Asked for by an import(), a file that imports nothing has an empty list otherwise.
      resolveDependencies: (file, files, { hostType }) =>
        hostType === 'js' && !files.length ? [file] : files,
    },
    rolldownOptions: {
      checks,
      output: isSsrBuild
        ? {}
        : {
            // The first file names many others: shorter names save more there than any code would.
            chunkFileNames: 'assets/[name]-[hash:7].js',
            assetFileNames: 'assets/[name]-[hash:7][extname]',
            codeSplitting: { groups: [...firstLoad, ...messages, shared, ...ahead] },
          },
    },
  },
  worker: { rolldownOptions: { checks } },
  server: { host: process.env.HOST || undefined, port, strictPort: true, watch: { ignored: ['**/dist/**'] } },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
}))
