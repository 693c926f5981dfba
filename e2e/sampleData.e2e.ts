import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';

test('sample articles can be sold without the server as soon as they are loaded', async ({ page, server, open }) => {
  const counter = counterPage(page);
  await open('/');
  await counter.readyForOffline();
  await page.getByRole('button', { name: 'Try with sample data' }).click();
  await expect(page.getByText('This shop has sample data')).toBeVisible({ timeout: 60_000 });
  await page.getByRole('navigation').getByRole('link', { name: 'New bill' }).click();
  await expect(counter.scanField).toBeVisible();

  await server.stop();
  await counter.scan('DR-101');
  await page.getByRole('dialog').getByRole('button', { name: /\b8\b/ }).first().click();
  await counter.sell();
  await expect(counter.done).toContainText('Saved on this device');
});
