import { createHash } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { domainOf } from '../src/config/domain.ts'

/** Where the scripts of the map providers come from, and what they ask for themselves. */
const mapHosts = ['https://*.amap.com', 'https://*.baidu.com', 'https://*.bdimg.com']

type Settings = Record<string, string | undefined>

/** The hosts that the deployment's settings name. Those on the page's own origin need no name. */
function serviceHosts(settings: Settings) {
  const { VITE_OWN_HOSTS = '', VITE_SITE_URL = '' } = settings
  const addresses = Object.entries(settings)
    .filter(([name]) => /^VITE_(API_|STATIC_ROOT|SITE_URL|PUSH_STREAM|TELEMETRY)/.test(name))
    .flatMap(([, address = '']) => (/^https?:/.test(address) ? new URL(address).origin : []))
  const domain = /^https?:/.test(VITE_SITE_URL) && domainOf(VITE_SITE_URL)
  const others = VITE_OWN_HOSTS.split(',').filter(Boolean)
  const more = domain ? [domain, `*.${domain}`, ...others] : others
  return [...new Set([...addresses, ...more.map((host) => `https://${host}`)])]
}

/** What the page may load, run and ask, and that no other page may frame it. */
export function contentPolicy(html: string, settings: Settings) {
  const scripts = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code = '']) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  )
  const { VITE_VELMORA_MAP_HOST: own } = settings
  const maps = own ? [...mapHosts, `https://${own}`] : mapHosts
  const services = serviceHosts(settings)
  const files = ["'self'", 'https:', 'data:', 'blob:', ...services.filter((host) => host.startsWith('http:'))]
  // No rule for frames, nor a default that would hold for them: pages in them open apps, each by a scheme of its own.
  const rules = {
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...scripts, ...maps],
    // Voice messages are written and read beside the page.
    'worker-src': ["'self'", 'blob:'],
    'style-src': ["'self'", "'unsafe-inline'", ...maps],
    'img-src': files,
    'media-src': files,
    'font-src': ["'self'", 'https:', 'data:'],
    'connect-src': ["'self'", 'blob:', ...services, ...maps],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'frame-ancestors': ["'none'"],
  }
  return Object.entries(rules)
    .map(([name, sources]) => [name, ...sources].join(' '))
    .join('; ')
}

/** Writes the header that the client's page has to be served with beside the folder of the client. */
export function policyHeader(): Plugin {
  let settings: Settings
  return {
    name: 'policy-header',
    apply: 'build',
    configResolved: ({ env }) => void (settings = env),
    writeBundle({ dir }, { 'index.html': page }) {
      if (page?.type !== 'asset') return
      const policy = contentPolicy(String(page.source), settings)
      writeFileSync(`${dir}.headers`, `Content-Security-Policy: ${policy}\n`)
    },
  }
}
