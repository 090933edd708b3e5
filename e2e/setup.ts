import { build } from 'vite'
import type { TestProject } from 'vitest/node'
import { findBrowser } from './browser'

declare module 'vitest' {
  export interface ProvidedContext {
    browser: string
    client: string
  }
}

/** Builds the client once for all flows, and beside it the pages that show the kit and the phone's services. */
export default async function setup(project: TestProject) {
  const client = `dist/${process.env.PORT || 5173}/flows`
  project.provide('browser', findBrowser())
  project.provide('client', client)
  await build({ mode: 'demo', logLevel: 'warn', build: { outDir: client } })
  await build({
    mode: 'demo',
    logLevel: 'warn',
    build: {
      outDir: client,
      emptyOutDir: false,
      // Not in the client's first file: a page that imports anything from there starts the client, too.
      rolldownOptions: { input: ['kit.html', 'e2e/platform.html'], output: { codeSplitting: true } },
    },
  })
}
