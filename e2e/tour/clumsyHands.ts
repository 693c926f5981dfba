import type { Page } from '@playwright/test';
import { fireGun } from '../support/gun.ts';
import { layHandsOn } from './hands.ts';

const NOBODYS_CODE = '4006381333931';

/** Somebody whose gun goes off at each kind of control, and who double-clicks every button. */
export function clumsyHands(page: Page, loaded: () => Promise<void>) {
  return layHandsOn(page, loaded, {
    press: (button) => button.dblclick(),
    async work(known, writes) {
      await page.evaluate(() => window.hands.remember());
      for (const kind of await page.evaluate(() => window.hands.list('kinds'))) {
        if (known.has(kind) || !(await page.evaluate((name) => window.hands.aimAt('kinds', name), kind))) continue;
        await fireGun(page, NOBODYS_CODE);
        if (!/^input|^textarea/.test(kind)) known.add(kind);
      }
      await loaded();
      const harm = [...(await page.evaluate(() => window.hands.harm())), ...writes];
      return harm.map((change) => `after scans, ${change}`);
    },
  });
}
