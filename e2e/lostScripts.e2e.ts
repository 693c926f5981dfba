import { addArticle } from '../server/src/testing/arrange.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';
import { checkConnection } from './support/steps.ts';

// As on a plain-http shop address, where no service worker holds the screens.
test('a screen that cannot be fetched says so, and comes once the server is back; billing goes on', async ({
  page,
  shop,
  server,
  open,
}) => {
  const pair = (await addArticle(shop)).pair();
  const counter = counterPage(page);
  await open('/billing/new');
  await counter.readyForOffline();
  await server.stop();
  await page.goto('/#/help');
  await expect(page.getByRole('alert')).toContainText('Cannot reach the server');
  await page.goto('/#/billing/new');
  await counter.sell(pair.barcode);
  await counter.nextBill();

  await page.goto('/#/help');
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('alert')).toContainText('Cannot reach the server');
  await server.start();
  await checkConnection(page);
  await expect(page.getByRole('heading', { name: 'Help', exact: true })).toBeVisible();
});
