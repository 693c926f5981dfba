/*
 * Splits the tests into two projects with shared time limits: web tests run in happy-dom, the rest
 * in Node.
 */
import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    testTimeout: 60_000,
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: { name: 'node', include: ['{app/src,domain,locales,scripts,server/src}/**/*.test.ts'] },
      },
      { extends: true, test: { name: 'web', environment: 'happy-dom', include: ['web/src/**/*.test.{ts,tsx}'] } },
    ],
  },
});
