/*
 * Starts the real server as a separate process, to test what a test inside one process cannot: a
 * sudden kill, a restart on the same data, the files it serves and the ways it fails to start.
 * Folders and processes are cleaned up when a test ends, even when it fails.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import { expect, it, onTestFinished } from 'vitest';
import { auditEntries } from '#core/audit.ts';
import { Database } from '#core/database.ts';
import { apiClient, bearer } from '#testing/apiClient.ts';
import { launchServer } from '#testing/serverProcess.ts';
import { openShop } from '#testing/testShop.ts';

function tempFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'mirvo-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

async function launch(env: Record<string, string>) {
  const server = await launchServer(env);
  onTestFinished(server.kill);
  return server;
}

it('keeps every answered request, and half of none, when it is killed', async () => {
  const MIRVO_DATA = tempFolder();
  const first = await launch({ MIRVO_DATA });
  const shop = await openShop(first.url, first.code);
  const answered: string[] = [];
  // Each writer loops until the kill makes its request fail, so all four promises are rejected,
  // and allSettled is needed to carry on.
  await Promise.allSettled(
    Array.from({ length: 4 }, async (_, writer) => {
      for (let count = 0; ; count++) {
        const name = `Brand ${writer}.${count}`;
        await shop.post('/catalog/brands', { name });
        // A name is noted only after its answer. The push returns the new length, so exactly one
        // writer sees 40 and kills the server.
        if (answered.push(name) === 40) await first.kill();
      }
    }),
  );

  const second = await launch({ MIRVO_DATA });
  const { brands } = await apiClient(second.url, bearer(shop.session.tokens.accessToken)).get<CatalogMasters>(
    '/catalog/masters',
  );
  expect(answered.length).toBeGreaterThanOrEqual(40);
  // The kill may fall between saving and answering, so the data may hold more brands than were
  // answered, but not fewer.
  expect(brands.map(({ name }) => name)).toEqual(expect.arrayContaining(answered));
  expect(second.code).not.toBe(first.code);

  await second.kill();
  const db = new Database(join(MIRVO_DATA, 'mirvo.sqlite'));
  // Each saved brand must have its audit entry; a difference would mean half a request was kept.
  expect(db.transaction(() => auditEntries.count({ db, id: shop.id }, { where: { action: 'MASTER_CREATE' } }))).toBe(
    brands.length,
  );
  db.close();
});

it('serves the page and nothing beside it, and says in one sentence why it cannot start', async () => {
  const folder = tempFolder();
  const settings = { MIRVO_DATA: join(folder, 'data'), MIRVO_PAGE: join(folder, 'page') };
  mkdirSync(settings.MIRVO_PAGE);
  writeFileSync(join(settings.MIRVO_PAGE, 'index.html'), '<h1>Mirvo</h1>');
  writeFileSync(join(folder, 'secret.txt'), 'secret');
  const { url } = await launch(settings);

  expect(await (await fetch(url)).text()).toBe('<h1>Mirvo</h1>');
  // The encoded slash keeps fetch from tidying the path away before it is sent.
  expect((await fetch(`${url}/..%2Fsecret.txt`)).status).toBe(404);
  expect(
    (await fetch(`${url}/api/health`, { headers: { Origin: 'null' } })).headers.get('access-control-allow-origin'),
  ).toBe('*');

  expect(await launch(settings)).toMatchObject({
    exitCode: 1,
    output: expect.stringMatching(/^Another Mirvo server is using the data in .*\n$/),
  });
  // Another data folder leaves the port as the one thing in conflict.
  expect(await launch({ MIRVO_DATA: join(folder, 'other'), MIRVO_PORT: new URL(url).port })).toMatchObject({
    exitCode: 1,
    output: expect.stringMatching(/^Port \d+ is already in use.*\n$/),
  });
  // A folder cannot be made beneath a file, so this path must fail.
  expect(await launch({ MIRVO_DATA: join(folder, 'secret.txt', 'data') })).toMatchObject({
    exitCode: 1,
    output: expect.stringMatching(/^Mirvo cannot keep its data in .*\n$/),
  });
});
