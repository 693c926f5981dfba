/*
 * Runs the measurements named on the command line, or all of them when none is named, and prints
 * the figures of each as soon as it is done. Names are checked before the browser and the server
 * are needed. The measurements run strictly one after another, so they do not compete for the
 * processor, and they share the same shops.
 */
import { availableParallelism, loadavg } from 'node:os';
import { ensureBrowser } from '../scripts/browser.ts';
import { fail } from '../scripts/run.ts';
import { measureAnswers } from './answers.ts';
import { measureBackups } from './backups.ts';
import { measureDesktopSave } from './desktopSave.ts';
import { formatFigure, type Figure } from './figures.ts';
import { measureLongLists } from './longLists.ts';
import { measureMemory } from './memory.ts';
import { measureOpenScreens } from './openScreens.ts';
import { measurePricing } from './pricing.ts';
import { measureRefresh } from './refresh.ts';
import { measureSave } from './save.ts';
import { measureOfflineScan, measureOnlineScan } from './scan.ts';
import { measureScript } from './script.ts';
import { startBenchShops, type BenchShops } from './shops.ts';
import { measureStart } from './start.ts';
import { SLOWDOWN } from './till.ts';

/**
 * The keys are the names accepted as arguments, and their order here is the order of running:
 * "pricing scan" still runs scan first.
 */
const MEASUREMENTS: Record<string, (shops: BenchShops) => Figure[] | Promise<Figure[]>> = {
  script: measureScript,
  start: measureStart,
  scan: measureOfflineScan,
  online: measureOnlineScan,
  save: measureSave,
  desktop: measureDesktopSave,
  refresh: measureRefresh,
  answers: measureAnswers,
  backups: measureBackups,
  open: measureOpenScreens,
  lists: measureLongLists,
  pricing: measurePricing,
  memory: measureMemory,
};

const asked = process.argv.slice(2);
if (asked.some((name) => !(name in MEASUREMENTS))) {
  fail(`Usage: npm run bench -- [${Object.keys(MEASUREMENTS).join('] [')}]`);
}

ensureBrowser();
console.log(
  `The production build in Chromium. Starts, scans, saves and pricing have the CPU slowed ${SLOWDOWN} times; the rest has not.\nKeep the machine otherwise idle.\n`,
);
await using shops = await startBenchShops();
for (const [name, measure] of Object.entries(MEASUREMENTS)) {
  if (asked.length > 0 && !asked.includes(name)) continue;
  for (const figure of await measure(shops)) console.log(formatFigure(figure));
}

/**
 * The first value is the average over the last minute, so it says little about earlier
 * measurements. With 8 threads available, the warning needs a load above 4.
 */
const [load = 0] = loadavg();
if (load > availableParallelism() / 2) {
  console.log(`\nThe machine was busy (load ${load.toFixed(0)}), so the times above are longer than the page's own.`);
}
