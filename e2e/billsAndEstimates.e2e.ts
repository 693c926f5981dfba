import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import { addArticle, addCustomer, saleOf, sell } from '../server/src/testing/arrange.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';
import { cancelForReason } from './support/steps.ts';

test('bills are paged and filtered, and the filter outlives a look at one', async ({ page, shop, open }) => {
  const shoe = await addArticle(shop, { stock: 60 });
  const customer = await addCustomer(shop, { name: 'Anita Menon' });
  const payments = [
    { mode: 'UPI', amount: 400_00, txnRef: 'T-77' },
    { mode: 'UDHAAR', amount: 600_00 },
  ] as const;
  const { invoice } = await sell(shop, [shoe.pair()], { customerId: customer.id, payments: [...payments] });
  for (let bill = 0; bill < 51; bill++) await sell(shop, [shoe.pair()]);

  await open('/invoices');
  const rows = page.getByRole('table').getByRole('link');
  await expect(page.getByRole('button', { name: '7 days' })).toHaveAttribute('aria-pressed', 'true');
  await expect(page.getByText('₹52,000', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: '2', exact: true }).click();
  await expect(rows).toHaveCount(2);

  await page.getByRole('searchbox', { name: 'Search' }).fill('anita');
  await expect(rows).toHaveText([invoice.number]);
  await expect(page.getByRole('row', { name: invoice.number })).toContainText('UPI, Udhaar');
  await rows.click();
  await expect(page.getByRole('region', { name: 'Payment' })).toContainText('UPI · T-77');
  await page.goBack();
  await expect(rows).toHaveText([invoice.number]);
  await rows.click();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(rows).toHaveText([invoice.number]);

  await open('/invoices/missing');
  await expect(page.getByRole('alert')).toContainText('This bill was not found.');
  await expect(page.getByRole('button', { name: 'Back' })).toBeVisible();
});

test('an estimate is printed on another paper and cancelled, and then only prints', async ({
  page,
  shop,
  open,
  printedBy,
}) => {
  const shoe = await addArticle(shop);
  const estimate = await shop.post<Estimate>('/sales/estimates', saleOf([shoe.pair()]));
  await open('/estimates');
  await page.getByRole('link', { name: estimate.number }).click();

  await page.getByRole('button', { name: 'Print' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'Thermal 58 mm' }).click();
  const printed = await printedBy(() => dialog.getByRole('button', { name: 'Print' }).click());
  expect(printed).toContain(estimate.number);
  expect(printed).toContain('width: 52mm');

  await cancelForReason(page, 'Cancel estimate', 'Bought elsewhere');
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Cancelled');
  await expect(page.getByRole('main').locator('button, a')).toHaveText([/Back/, 'Print']);
  await page.getByRole('button', { name: 'Print' }).click();
  expect(await printedBy(() => dialog.getByRole('button', { name: 'Print' }).click())).toContain('CANCELLED');
});

test('who may only make estimates makes one', async ({ page, shop, open }) => {
  const shoe = await addArticle(shop);
  await open(
    '/estimates',
    await shop.addStaff('SALESMAN', { permissions: { modules: { estimates: ['view', 'create'] } } }),
  );
  await page.getByRole('link', { name: 'New estimate' }).click();
  await expect(page.getByRole('heading', { name: 'New estimate' })).toBeVisible();
  const counter = counterPage(page);
  await counter.scan(shoe.pair().barcode);
  await page.keyboard.press('F9');
  await expect(counter.done).toContainText('Estimate saved');
  expect(await shop.get('/sales/estimates')).toMatchObject({ rows: [{ total: 1000_00 }] });
});

test('the customer display neither locks nor talks to the server', async ({ page, open }) => {
  const requests: string[] = [];
  page.on('request', (request) => requests.push(new URL(request.url()).pathname));
  await page.clock.install();
  await open('/billing/display');
  await expect(page.getByText('Welcome')).toBeVisible();
  await page.clock.runFor('10:00');
  await expect(page.getByText('Welcome')).toBeVisible();
  expect(requests.filter((path) => /^\/(api|ws)/.test(path))).toEqual([]);
});
