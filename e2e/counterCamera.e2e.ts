import { addArticle } from '../server/src/testing/arrange.ts';
import { holdUpTag, WITH_CAMERA } from './support/camera.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';

test.use({ ...WITH_CAMERA, serviceWorkers: 'allow' });

test('the camera reads a tag, even when its decoder is first needed with the server gone', async ({
  page,
  shop,
  server,
  open,
}) => {
  const derby = await addArticle(shop, { name: 'Derby', mrp: 100000 });
  holdUpTag(derby.pair('8').barcode);
  const counter = counterPage(page);
  const requests: string[] = [];
  const decoderLoads = () => requests.filter((url) => url.endsWith('.wasm'));
  page.on('request', (request) => requests.push(request.url()));

  await open('/billing/new');
  await counter.readyForOffline();
  await page.evaluate(async () => (await navigator.serviceWorker.ready).scope);
  await server.stop();
  await page.reload();
  await expect(counter.scanField).toBeVisible();
  expect(decoderLoads()).toEqual([]);

  await page.getByRole('button', { name: 'Scan with camera' }).click();
  await expect(counter.lines).toHaveText([/Derby.*Size 8/]);
  expect(decoderLoads()).toHaveLength(1);
});
