import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config.ts'

/** `npm test` runs both; `npm test -- --project unit` leaves the browser out. */
export default defineConfig((env) =>
  mergeConfig(vite(env), {
    test: {
      // How a question was left, which the client keeps from its users too.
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
            // Nobody waits for telemetry: it would leave when the page of its test has gone.
            env: { VITE_TELEMETRY: '' },
            server: { deps: { inline: ['vant'] } },
          },
        },
        {
          extends: true,
          mode: 'demo',
          test: {
            name: 'flows',
            // After the unit tests and on half the cores: each flow keeps a browser, a page and a service busy.
            sequence: { groupOrder: 1 },
            maxWorkers: '50%',
            include: ['e2e/**/*.flow.ts'],
            environment: 'node',
            globalSetup: 'e2e/setup.ts',
            testTimeout: 60_000,
            hookTimeout: 30_000,
            // Many pages share the machine: what a person would wait for, a flow waits for too.
            expect: { poll: { timeout: 8000 } },
            retry: process.env.CI ? 1 : 0,
          },
        },
      ],
    },
  }),
)
