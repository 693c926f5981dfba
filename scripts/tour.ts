/*
 * Runs the tour journey in one supported language, `en` unless an argument names another, and has
 * its screenshots put in a fresh temporary folder.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isSupportedLanguage, LANGUAGES } from '../domain/languages.ts';
import { ensureBrowser } from './browser.ts';
import { fail, run } from './run.ts';

const language = process.argv[2] ?? 'en';
if (!isSupportedLanguage(language)) fail(`Usage: npm run tour -- ${LANGUAGES.map(({ code }) => code).join('|')}`);

ensureBrowser();
const folder = mkdtempSync(join(tmpdir(), `mirvo-tour-${language}-`));
const passed = run('npm run -s e2e -- e2e/tour.e2e.ts', {
  MIRVO_TOUR_LANGUAGE: language,
  MIRVO_TOUR_SCREENSHOTS: folder,
});
// Printed after a failed run too, so that the folder can still be found.
console.log(`The screenshots are in ${folder}`);
process.exitCode = passed ? 0 : 1;
