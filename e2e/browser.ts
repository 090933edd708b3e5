import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

/** It never opens a window, and runs the flows in half the time. */
const headless = 'chromium-headless-shell'
const full = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge']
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

function look(names: string[]) {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [...places, ...usual].find(isProgram)
}

function installOnDebian() {
  if (process.getuid?.() !== 0 || !isProgram('/usr/bin/apt-get')) return
  console.info('Installing Chromium for the browser flows ...')
  const run = (...args: string[]) => execFileSync('apt-get', args, { stdio: 'ignore' })
  const install = (name: string) => run('install', '-y', '--no-install-recommends', name, 'fonts-noto-cjk')
  run('update')
  try {
    install(headless)
  } catch {
    // Not all releases have it.
    install('chromium')
  }
}

/**
 * The path of Chrome, Chromium or Edge: the headless one if there is a choice, or with `likeUsers` the one that people
 * use. If there is none, Chromium is installed (as root on Debian).
 */
export function findBrowser({ likeUsers = false } = {}) {
  const names = likeUsers ? [...full, headless] : [headless, ...full]
  const found = look(names)
  if (found) return found
  installOnDebian()
  const installed = look(names)
  if (installed) return installed
  throw new Error('No browser found: install Chrome, Chromium or Edge, or name one in CHROMIUM_PATH.')
}
