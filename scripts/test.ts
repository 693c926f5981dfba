/*
 * Runs the project's checks one after another in the order of the table, and stops with exit code
 * 1 at the first that fails.
 */
import { ensureBrowser } from './browser.ts';
import { fail, run } from './run.ts';

const STEPS = {
  Format: 'oxfmt --check',
  Lint: 'npm run -s lint',
  Types: 'npm run -s typecheck',
  'Unused code': 'knip',
  'Unit tests': 'vitest run',
  Build: 'npm run -s build',
  Journeys: 'playwright test',
};

ensureBrowser();
for (const [name, command] of Object.entries(STEPS)) {
  console.log(`\n── ${name}`);
  if (!run(command)) fail(`${name} failed.`);
}
