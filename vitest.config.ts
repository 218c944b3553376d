import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

// node: everything that runs in the core or the local service. ui: screens and stores in a simulated page.
// program: drives the whole built program in a real browser, one file after another.
// The time limits are those of a machine whose processors are all busy with something else.
const patience = { testTimeout: 60_000, hookTimeout: 120_000, expect: { poll: { timeout: 20_000 } } }
// Neither UTC nor whole hours away from it, so that a time of the service that is read as local time fails a test.
const env = { TZ: 'America/St_Johns' }

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...patience,
          name: 'node',
          env,
          environment: 'node',
          include: ['{common,core,desktop,scripts,service,workers}/**/*.test.ts'],
          setupFiles: ['tests/support/setup.ts'],
        },
      },
      {
        plugins: [react()],
        test: {
          ...patience,
          name: 'ui',
          env,
          environment: 'jsdom',
          include: ['ui/**/*.test.{ts,tsx}'],
          setupFiles: ['ui/testing/setup.ts'],
        },
      },
      {
        test: {
          ...patience,
          testTimeout: 120_000,
          name: 'program',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          setupFiles: ['tests/support/setup.ts'],
          fileParallelism: false,
        },
      },
    ],
  },
})
