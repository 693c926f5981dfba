import { randomUUID } from 'node:crypto';
import type { RepairJobView } from '@mirvo/domain/api/repair.ts';
import type { SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
import { arrangePurchasing } from '../server/src/purchases/testPurchases.ts';
import { addClaim, bookExchange, returnOf } from '../server/src/testing/afterSales.ts';
import { addArticle, addCustomer, sell } from '../server/src/testing/arrange.ts';
import { addKarigar } from '../server/src/testing/arrangeProduction.ts';
import { addParty, addSetArticle, billParty } from '../server/src/testing/arrangeWholesale.ts';
import { holdUpTag, WITH_CAMERA } from './support/camera.ts';
import { expect, test } from './support/journey.ts';

test.use(WITH_CAMERA);

const CITY = { articleNo: 'SN-101', name: 'City sneaker' };
const TRAIL = { articleNo: 'SN-102', name: 'Trail sneaker' };

test('finds records by typing, keeps the search in the address and recovers from a failure', async ({
  page,
  shop,
  open,
}) => {
  const city = await addArticle(shop, CITY);
  await addArticle(shop, TRAIL);
  await open('/search');
  const box = page.getByRole('searchbox');
  await expect(box).toBeFocused();
  await box.fill('s');
  await expect(page.getByText('Type at least 2 letters or numbers')).toBeVisible();

  await box.fill('sneaker');
  const articles = page.getByRole('region', { name: 'Articles (2)' });
  await articles.getByRole('link', { name: /City sneaker/ }).click();
  await expect(page).toHaveURL(new RegExp(`#/stock/${city.id}$`));
  await page.goBack();
  await expect(box).toHaveValue('sneaker');

  await page.route('**/api/search?*', (route) => route.abort());
  await box.fill('gumboot');
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await expect(articles).toBeVisible();
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Nothing found for “gumboot”')).toBeVisible();

  // Enter opens an exact hit only once it is the answer to what stands in the box.
  await box.fill('SN-102');
  await expect(page.getByText('Exact match · Articles')).toBeVisible();
  await box.fill('SN-101');
  await box.press('Enter');
  await expect(page.getByRole('heading', { name: /City sneaker/ })).toBeVisible();
  await box.press('Enter');
  await expect(page).toHaveURL(new RegExp(`#/stock/${city.id}$`));
});

test('every kind of record is the exact match of its number or name, and opens', async ({ page, shop, open }) => {
  const { supplier, buy } = await arrangePurchasing(shop);
  const shoe = await addSetArticle(shop, CITY);
  const customer = await addCustomer(shop, { phone: '9847012345' });
  const party = await addParty(shop);
  const bill = await sell(shop, [{ ...shoe.pair(), qty: 2 }], { customerId: customer.id });
  const forCustomer = () => ({ id: randomUUID(), customerId: customer.id });
  const services = [{ code: 'HEEL', name: 'Heel change', charge: 300_00 }];
  const booked = await shop.post<{ job: { id: string } }>('/repair', { ...forCustomer(), services });
  const repair = await shop.get<RepairJobView>(`/repair/${booked.job.id}`);
  const order = await shop.post<SpecialOrderView>('/special-orders', {
    ...forCustomer(),
    articleText: 'Boot',
    size: '12',
  });
  const records: [kind: string, typed: string, shown?: string][] = [
    ['Bills', bill.invoice.number],
    ['Bills', (await billParty(shop, party, [shoe.inSets(1)])).number],
    ['Customers', '+91 98470 12345', customer.name],
    ['Wholesale parties', party.name],
    ['Articles', shoe.pair().barcode, CITY.name],
    ['Suppliers', supplier.name],
    ['Karigars', (await addKarigar(shop)).name],
    ['Purchases', (await buy()).purchase.number],
    ['Repair jobs', repair.job.number],
    ['Claims', (await addClaim(shop, bill)).number],
    ['Special orders', order.order.number],
    ['Credit notes', (await bookExchange(shop, returnOf(bill))).creditNote.number],
  ];

  for (const [kind, typed, shown = typed] of records) {
    await open(`/search?q=${encodeURIComponent(typed)}`);
    await expect(page.getByText(`Exact match · ${kind}`)).toBeVisible();
    await page.getByRole('searchbox').press('Enter');
    await expect(page).not.toHaveURL(/#\/search/);
    await expect(page.getByRole('heading', { level: 1 })).toContainText(shown);
  }
});

test('finds an article by the gun and by the camera, which is then switched off', async ({ page, shop, open }) => {
  const city = await addArticle(shop, CITY);
  const trail = await addArticle(shop, TRAIL);
  const fetched: string[] = [];
  page.on('request', (request) => fetched.push(request.url()));
  await open('/search');

  // The burst is made in the page, where a busy machine cannot stretch the gaps between its keys.
  const camera = page.getByRole('button', { name: 'Scan with camera' });
  await camera.focus();
  await page.evaluate((code) => {
    const keys = [...code.split(''), 'Enter'].map((key) => new KeyboardEvent('keydown', { key, bubbles: true }));
    for (const key of keys) document.activeElement?.dispatchEvent(key);
  }, city.pair().barcode);
  await expect(page.getByRole('heading', { name: /City sneaker/ })).toBeVisible();
  expect(fetched.filter((url) => url.includes('.wasm'))).toEqual([]);

  const streams = await page.evaluateHandle(() => {
    const started: MediaStream[] = [];
    document.addEventListener(
      'play',
      ({ target }) => {
        if (target instanceof HTMLVideoElement && target.srcObject instanceof MediaStream)
          started.push(target.srcObject);
      },
      true,
    );
    return started;
  });
  holdUpTag(trail.pair().barcode);
  await camera.click();
  await expect(page.getByRole('heading', { name: /Trail sneaker/ })).toBeVisible();
  await expect(page.getByRole('searchbox')).toHaveValue(trail.pair().barcode);
  expect(await streams.evaluate((started) => started.map((stream) => stream.active))).toEqual([false]);
  expect(fetched.filter((url) => !url.replace('blob:', '').startsWith(shop.url))).toEqual([]);
});
