import { join } from 'node:path';
import { defaultShopSettings } from '@mirvo/domain/shopSettings.ts';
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
const isReport = (address: string) => routeOf(address, ROUTES) === REPORT;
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

        for (const [title, address] of addresses) {
          await open(address, visitor);
          await inspect(title);
          const views = await viewSwitches(page);
          for (let view = 1; !isReport(address) && view < (await views.count()); view++) {
            const [before, next] = [page.url(), views.nth(view)];
            const isTab = (await next.getAttribute('role')) === 'tab';
            await next.dispatchEvent('click');
            // A tab that is a route of its own has its own turn, and chips that leave the address alone are a form's.
            if (routeOf(new URL(page.url()).hash.slice(1), ROUTES) !== title || (!isTab && page.url() === before))
              break;
            await inspect(`${title} view ${view + 1}`);
          }
        }

        // A cashier is offered no link to the records that are not theirs to see.
        const reached = [...addresses.values()].map((address) => routeOf(address, ROUTES));
        const unreached = name === 'cashier' ? [] : leg.filter((route) => !reached.includes(route));
        expect([...faults, ...unreached.map((route) => `No link leads to ${route}`)]).toEqual([]);
      });
    }
  });
}
