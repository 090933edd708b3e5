import { createHash } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { domainOf } from '../src/config/domain.ts'

/** The hosts of the map providers: their scripts come from there and send requests there. */
const mapHosts = ['https://*.amap.com', 'https://*.baidu.com', 'https://*.bdimg.com']

type Settings = Record<string, string | undefined>

/** The hosts that the deployment's settings name. The page's own origin is always allowed. */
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

/** The content policy: what the page may load, run and request, and that no other page may frame it. */
export function contentPolicy(html: string, settings: Settings) {
  const scripts = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code = '']) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  )
  const { VITE_VELMORA_MAP_HOST: own } = settings
  const maps = own ? [...mapHosts, `https://${own}`] : mapHosts
  const services = serviceHosts(settings)
  const files = ["'self'", 'https:', 'data:', 'blob:', ...services.filter((host) => host.startsWith('http:'))]
  // No `frame-src`, and no `default-src`, which would limit frames too: web pages in frames open other apps, by
  // addresses that begin with the app's own scheme instead of "https:".
  const rules = {
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...scripts, ...maps],
    // Voice messages are encoded and decoded in a worker, which the AMR library makes from a blob.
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

/** Writes the header that the server has to send with the client's page into a file beside the build's folder. */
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
