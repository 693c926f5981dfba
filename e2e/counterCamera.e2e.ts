import { rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { encodeCode128 } from '@mirvo/domain/code128.ts';
import { findBrowser } from '../scripts/browser.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';
import { stockArticle } from './support/stock.ts';

const FILM = join(tmpdir(), `mirvo-camera-${process.pid}.y4m`);
const [WIDTH, HEIGHT, MODULE_PX] = [640, 480, 4];

/** A film of one frame, filled by a tag, for Chromium to play as its camera. */
function filmTag(barcode: string): void {
  const modules = encodeCode128(barcode) ?? '';
  const margin = (WIDTH - modules.length * MODULE_PX) / 2;
  const row = Array.from({ length: WIDTH }, (_, x) => (modules[Math.floor((x - margin) / MODULE_PX)] === '1' ? 16 : 235));
  const header = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\nFRAME\n`);
  const brightness = Buffer.alloc(WIDTH * HEIGHT, Buffer.from(row));
  const colour = Buffer.alloc((WIDTH * HEIGHT) / 2, 128);
  writeFileSync(FILM, Buffer.concat([header, brightness, colour]));
}

test.use({
  serviceWorkers: 'allow',
  launchOptions: {
    executablePath: findBrowser(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', `--use-file-for-fake-video-capture=${FILM}`],
  },
});
test.afterAll(() => rmSync(FILM, { force: true }));

test('the camera reads a tag, even when its decoder is first needed with the server gone', async ({ page, shop, server, open }) => {
  const derby = await stockArticle(shop, { name: 'Derby', mrp: 100000 });
  filmTag(derby.barcode('8'));
  const counter = counterPage(page);
  const decoderLoads: string[] = [];
  page.on('request', (request) => void (request.url().endsWith('.wasm') && decoderLoads.push(request.url())));

  await open('/billing/new');
  await counter.readyForOffline();
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  await server.stop();
  await page.reload();
  await expect(counter.scanField).toBeVisible();
  expect(decoderLoads).toEqual([]);

  await page.getByRole('button', { name: 'Scan with camera' }).click();
  await expect(counter.lines).toHaveText([/Derby.*Size 8/]);
  expect(decoderLoads).toHaveLength(1);
});
