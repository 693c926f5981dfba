import { DASHBOARD_ALERT_CODES } from '@mirvo/domain/dashboard.ts';
import { addArticle, sell } from '../server/src/testing/arrange.ts';
import { expect, test } from './support/journey.ts';

test('a new owner tries the sample data and clears it again', async ({ page, shop, open }) => {
  const today = page.getByRole('region', { name: 'Today', exact: true });
  const alerts = page.getByRole('region', { name: 'Needs attention' }).getByRole('link');
  const tryIt = page.getByRole('button', { name: 'Try with sample data' });
  const clearIt = page.getByRole('button', { name: 'Clear sample data' });

  await open('/');
  await tryIt.click();
  await expect(alerts).toHaveCount(DASHBOARD_ALERT_CODES.length, { timeout: 60_000 });
  for (const alert of await alerts.all()) {
    await alert.click();
    await expect(page.getByRole('heading', { level: 1 })).not.toHaveText(/Namaste|not found/);
    await page.goBack();
  }

  const before = await today.innerText();
  await sell(shop, [(await addArticle(shop)).pair()]);
  await expect.poll(() => today.innerText()).not.toBe(before);

  await clearIt.click();
  await page.getByRole('dialog').locator(clearIt).click();
  await expect(tryIt).toBeVisible();
  await expect(today).toContainText('₹0');
});
