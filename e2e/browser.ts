import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge']
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function look() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = folders.flatMap((folder) => names.map((name) => join(folder, name)))
  return [...places, ...usual].find(isProgram)
}

function installOnDebian() {
  if (process.getuid?.() !== 0 || !isProgram('/usr/bin/apt-get')) return
  console.info('Installing chromium for the browser flows ...')
  const run = (...args: string[]) => execFileSync('apt-get', args, { stdio: 'ignore' })
  run('update')
  run('install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk')
}

/** The path of Chrome, Chromium or Edge. If there is none, Chromium is installed (as root on Debian). */
export function findBrowser() {
  const found = look()
  if (found) return found
  installOnDebian()
  const installed = look()
  if (installed) return installed
  throw new Error('No browser found: install Chrome, Chromium or Edge, or name one in CHROMIUM_PATH.')
}
