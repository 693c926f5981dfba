import { addArticle } from '../server/src/testing/arrange.ts';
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
  expect(fetched.filter((url) => !url.startsWith(shop.url))).toEqual([]);
});
