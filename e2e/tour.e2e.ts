import { join } from 'node:path';
import { daysAgoIst, monthStartIst, todayIst } from '@mirvo/domain/dates.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, PHONE, test } from './support/journey.ts';
import { linkedAddresses, screenFaults, viewSwitches, watchLoading } from './tour/inspect.ts';
import { declaredRoutes, routeOf, splitIntoLegs } from './tour/registry.ts';

const { MIRVO_TOUR_LANGUAGE: LANGUAGE, MIRVO_TOUR_SCREENSHOTS: SCREENSHOTS } = process.env;

const VISITORS = [
  { name: 'owner', language: LANGUAGE ?? 'en', device: {} },
  { name: 'phone', language: LANGUAGE ?? 'ta', device: PHONE },
  { name: 'cashier', language: LANGUAGE ?? 'en', device: {} },
];

const MODULES = await declaredRoutes();
const ROUTES = MODULES.flat();
/** One route, but a screen of its own for every report: each is opened, which makes a leg by itself. */
const REPORT = '/reports/:code';
const CLOSED_DAY = '/day-close/:date';
const LEGS = [
  ...MODULES.filter((routes) => routes.includes(REPORT)),
  ...splitIntoLegs(
    MODULES.filter((routes) => !routes.includes(REPORT)),
    4,
  ),
];

/** Links that make the same stop are followed once. A screen's links to itself lead to its sections. */
function stopFor(address: string, route: string, foundOn: string): string {
  if (route === REPORT) return address.replace(/\?.*/, '');
  return address.startsWith(`${foundOn}?`) ? address : route;
}

const settings = { autoLockMinutes: 0, loyalty: { ...defaultShopSettings().loyalty, enabled: true } };

for (const { name, language, device } of VISITORS) {
  test.describe(`${name} in ${language}`, () => {
    test.use({ ...device, shopOptions: { settings } });

    for (const [index, leg] of LEGS.entries()) {
      test(`opens every screen of a shop with sample data, leg ${index + 1}`, async ({ page, shop, open, seen }) => {
        test.setTimeout(10 * 60_000);
        await shop.post('/demo/seed');
        await page.addInitScript((code) => window === top && localStorage.setItem('mirvo.lang', code), language);
        const visitor = name === 'cashier' ? await shop.addStaff('CASHIER') : shop;
        const loaded = watchLoading(page);
        // A route with a parameter gets its address from the first link to it that the tour comes across.
        const addresses = new Map(leg.filter((route) => !route.includes(':')).map((route) => [route, route]));
        // On the first of a month, the month's list of closed days is empty and links to none.
        if (name !== 'cashier' && leg.includes(CLOSED_DAY) && todayIst() === monthStartIst())
          addresses.set(CLOSED_DAY, `/day-close/${daysAgoIst(1)}`);
        const faults = new Set<string>();

        async function inspect(title: string) {
          await loaded();
          // The frame is the same around every screen, so it is read once.
          const found = await screenFaults(page, title === '/' ? 'html' : 'main');
          for (const fault of [...found, ...seen.problems.splice(0)]) faults.add(`${title} ${fault}`);
          for (const address of await linkedAddresses(page)) {
            const route = routeOf(address, ROUTES);
            const stop = route && stopFor(address, route, title);
            if (!stop) faults.add(`No route shows the link ${address}`);
            else if (leg.includes(route) && !addresses.has(stop)) addresses.set(stop, address);
          }
          const file = `${name}${title.replace(/\W+/g, '-')}.png`;
          if (SCREENSHOTS) await page.screenshot({ path: join(SCREENSHOTS, file), fullPage: true });
        }

        /** Answers how many views it saw beyond the first. */
        async function inspectViews(route: string, kind: 'tab' | 'chip'): Promise<number> {
          const switches = viewSwitches(page)[kind];
          const start = page.url();
          let view = 1;
          for (; view < (await switches.count()); view++) {
            await switches.nth(view).dispatchEvent('click');
            // A tab that is a route of its own has its own turn, and chips that leave the address alone are a form's.
            if (routeOf(new URL(page.url()).hash.slice(1), ROUTES) !== route) {
              await page.goto(start);
              await loaded();
              break;
            }
            if (kind === 'chip' && page.url() === start) break;
            await inspect(`${route} ${kind} ${view + 1}`);
          }
          return view - 1;
        }

        for (const [stop, address] of addresses) {
          await open(address, visitor);
          await inspect(stop);
          // The chips of the More page would change the language for the rest of the leg.
          if (stop === '/more') continue;
          if (leg.includes(stop) && (await inspectViews(stop, 'tab')) === 0) await inspectViews(stop, 'chip');
        }

        // A cashier is offered no link to the records that are not theirs to see.
        const reached = [...addresses.values()].map((address) => routeOf(address, ROUTES));
        const unreached = name === 'cashier' ? [] : leg.filter((route) => !reached.includes(route));
        expect([...faults, ...unreached.map((route) => `No link leads to ${route}`)]).toEqual([]);
      });
    }
  });
}
