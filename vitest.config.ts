import { defineConfig, mergeConfig } from 'vitest/config'
import type { Reporter } from 'vitest/node'
import vite from './vite.config.ts'

/** Names the flows that passed only the second time, at the end where it is seen: each may have found a fault. */
const repeated: Reporter = {
  onTestRunEnd(files) {
    for (const test of files.flatMap((file) => [...file.children.allTests()])) {
      if (!test.diagnostic()?.flaky) continue
      const reasons = test.result().errors?.map(({ message }) => message) ?? []
      const name = `Passed only when repeated: ${test.module.relativeModuleId} > ${test.name}`
      console.warn([name, ...reasons].join('\n  '))
    }
  },
}

/** `npm test` runs unit tests and browser flows, `npm test -- --project unit` the unit tests alone. */
export default defineConfig((env) =>
  mergeConfig(vite(env), {
    test: {
      reporters: ['default', repeated],
      // What passing tests print would hide a failure.
      silent: 'passed-only',
      // A dialog that is closed without an answer rejects with one of these words. The client ignores them, too.
      onUnhandledError: ({ message }: { message: string }) =>
        !['cancel', 'manual', 'close'].includes(message),
      projects: [
        {
          extends: true,
          mode: 'demo',
          test: {
            name: 'unit',
            sequence: { groupOrder: 0 },
            include: ['{src,demo,scripts}/**/*.test.ts'],
            environment: 'happy-dom',
            // No telemetry: it would be sent after the page of its test has gone.
            env: { VITE_TELEMETRY: '' },
            server: { deps: { inline: ['vant'] } },
          },
        },
        {
          extends: true,
          mode: 'demo',
          test: {
            name: 'flows',
            // After the unit tests, which would slow down the pages.
            sequence: { groupOrder: 1 },
            maxWorkers: '100%',
            include: ['e2e/**/*.flow.ts'],
            environment: 'node',
            globalSetup: 'e2e/setup.ts',
            // Many pages share the machine, which may be busy with other work, too: loading a page can take long then.
            testTimeout: 120_000,
            hookTimeout: 60_000,
            expect: { poll: { timeout: 20_000 } },
            // A newcomer's first run mustn't fail by luck.
            retry: 1,
          },
        },
      ],
    },
  }),
)
