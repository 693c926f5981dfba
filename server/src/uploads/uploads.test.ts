/*
 * Sends files through a running server to check what is stored, who can read it and what is
 * refused.
 */
import { expect, it } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
/**
 * Begins with ffd8ff, by which storeUpload knows a JPEG.
 */
const JPEG = Buffer.from('ffd8ffe000104a464946', 'hex');
/**
 * The path in the name and the fixed type are claims that the server must ignore.
 */
const fileOf = (content: Buffer<ArrayBuffer> | string) =>
  new File([content], '../../photo.jpg', { type: 'image/jpeg' });

it('stores a photo under a name of its own, for that shop to read', async () => {
  const [shop, other] = [await server.openShop(), await server.openShop()];
  const { file } = await shop.upload<{ file: string }>('/uploads/article', fileOf(JPEG));
  expect(file).toMatch(/^article-[\w-]+\.jpg$/);

  const read = (token: string) => fetch(`${server.url}/api/uploads/${file}?access_token=${token}`);
  const photo = await read(shop.session.tokens.accessToken);
  expect([photo.headers.get('content-type'), Buffer.from(await photo.arrayBuffer())]).toEqual(['image/jpeg', JPEG]);
  // Another shop's token finds no such file, and an empty token is not let in at all.
  expect([(await read(other.session.tokens.accessToken)).status, (await read('')).status]).toEqual([404, 401]);
});

// The SVG is refused although it is sent as image/jpeg, and 11 MiB exceeds the limit of 10.
it.each([
  ['UPLOAD_KIND', 'constructor', JPEG],
  ['UPLOAD_EMPTY', 'logo', ''],
  ['UPLOAD_TYPE', 'logo', '<svg onload="alert(1)"/>'],
  ['BAD_REQUEST', 'logo', Buffer.alloc(11 * 1024 * 1024, JPEG)],
])('refuses with %s', async (code, kind, content) => {
  const shop = await server.openShop();
  expect((await failureOf(shop.upload(`/uploads/${kind}`, fileOf(content)))).code).toBe(code);
});
