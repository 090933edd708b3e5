// Checks types, lint with the import rules, and format; given a folder, only the faults in there.
import { spawnSync } from 'node:child_process'

/**
 * Without its final slash `src/api/` becomes `src/api`; the filter below adds one itself, and a
 * second would match no line.
 */
const folder = process.argv[2]?.replace(/\/$/, '')
let failed = false

function run(name, args, { filter = false } = {}) {
  const { status, stdout, stderr } = spawnSync('npx', ['--no-install', ...args], {
    encoding: 'utf8',
    shell: process.platform === 'win32',
    maxBuffer: 1 << 28,
  })
  const lines = `${stdout}${stderr}`.split('\n')
  const report = filter && folder ? lines.filter((line) => line.startsWith(`${folder}/`)) : lines
  // With a folder, the exit status can't decide, since `vue-tsc` still checks the whole project
  // and may fail elsewhere: a line that starts with the folder does.
  const isBad = filter && folder ? report.length > 0 : status !== 0
  console.info(`${isBad ? '✗' : '✓'} ${name}`)
  if (isBad) console.info(report.join('\n'))
  failed ||= isBad
}

run('types', ['vue-tsc', '--noEmit', '--pretty', 'false'], { filter: true })
run('lint', ['oxlint', ...(folder ? [folder] : [])])
run('format', ['prettier', '--check', '--log-level', 'warn', folder ?? '.'])
process.exit(failed ? 1 : 0)
