import { build } from 'vite'
import type { TestProject } from 'vitest/node'
import { findBrowser } from './browser'

declare module 'vitest' {
  export interface ProvidedContext {
    browser: string
    client: string
  }
}

/** Builds the client once for all flows, with the page that shows the kit. */
export default async function setup(project: TestProject) {
  const client = `dist/${process.env.PORT || 5173}/flows`
  project.provide('browser', findBrowser())
  project.provide('client', client)
  await build({
    mode: 'demo',
    logLevel: 'warn',
    build: { outDir: client, rolldownOptions: { input: ['index.html', 'kit.html', 'e2e/platform.html'] } },
  })
}
