import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { getRequestListener } from '@hono/node-server'
import { defineConfig, type Plugin, type Rolldown } from 'vite'
import { iconDrawings } from './scripts/icons.ts'
import { policyHeader } from './scripts/policy.ts'

const port = Number(process.env.PORT || 5173)

/** Runs the demo service in the development server; a change of the service's code restarts the service. */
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
 * Puts the entries, and all modules that they reach without a dynamic import, into one file: many small files
 * would hold up the first page. `isMeant` picks some of these modules; what they import comes along.
 */
function oneFile(name: string, entries: string | string[], isMeant = (_id: string) => true) {
  let modules: Set<string> | undefined
  return {
    debugName: name,
    name(id: string, graph: Rolldown.ChunkingContext) {
      if (!modules) {
        // The bundler's own helpers go into the first of these files.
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

/** The login page needs the first file alone, all other pages need both. */
const firstLoad = [
  oneFile('index', './index.html'),
  oneFile('home', ['./src/router/tables.ts', './src/shell/MainTabs.vue', './src/shell/taps.ts']),
]
/** The messages, which are open all day like the orders, and in the file "frame" what they share with most pages. */
const messages = [
  oneFile('frame', './src/pages/message/index.vue', (id) => !/\/(message|emoji)\//.test(id)),
  oneFile('messages', './src/pages/message/index.vue'),
]
/**
 * Modules that five or more files use go into one file. This shortens the list of files that each page needs, which is
 * loaded before the page.
 */
const shared = { name: 'shared', minShareCount: 5 }
/** Files that are loaded ahead, right after the first page. What several of them use goes into the first. */
const ahead = [
  // In a file of its own, because questions and sheets need this too and must not wait for the shell.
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

/** Lets browsers compile the first page's code in the background, not bit by bit on the main thread. */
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

/** Users who are signed in need the file "home", too: it is loaded together with the first, not after it. */
const preloadHome: Plugin = {
  name: 'preload-home',
  apply: 'build',
  transformIndexHtml(_html, { path, bundle = {} }) {
    const home = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'home')
    if (path !== '/index.html' || home?.type !== 'chunk') return
    const styles = [...(home.viteMetadata?.importedCss ?? [])]
    const links = [
      // Preloaded in the same way as requested later, or each file would be loaded twice. The code isn't
      // preloaded as a module, because browsers don't try again to load a module that was lost.
      { rel: 'preload', as: 'fetch', crossOrigin: '', href: `./${home.fileName}` },
      ...styles.map((file) => ({ rel: 'preload', as: 'style', crossOrigin: '', href: `./${file}` })),
    ]
    const script = `try {
  if (JSON.parse(localStorage.accountInfo).token)
    for (const link of ${JSON.stringify(links)}) document.head.append(Object.assign(document.createElement('link'), link))
} catch {}`
    // This script stands before the stylesheet, because a script after it would wait for it.
    return [{ tag: 'script', children: script, injectTo: 'head-prepend' }]
  },
}

/**
 * A stylesheet of vant contains an icon font, and names the same font on a foreign server, which browsers load if they
 * can't use the first. That address is taken out, so that phones never load anything from there.
 */
const ownFonts: Plugin = {
  name: 'own-fonts',
  enforce: 'pre',
  transform: {
    filter: { id: /vant.*icon.*\.css$/ },
    handler: (code) => code.replace(/,url\(\/\/.*?\) format\("woff"\)/, ''),
  },
}

/** Lets the client try again to load code that a bad line has lost: src/utils/importFiles.ts tells how. */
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

/** The builds of the client and its worker wait for each other, which the bundler would report as slow. */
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
      // By default, a file that imports nothing has an empty list of files to fetch. importFiles.ts needs the file
      // itself there.
      resolveDependencies: (file, files, { hostType }) =>
        hostType === 'js' && !files.length ? [file] : files,
    },
    rolldownOptions: {
      checks,
      output: isSsrBuild
        ? {}
        : {
            // The first file names many others, so short names make it smaller.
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
