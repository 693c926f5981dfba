import { expect, it } from 'vitest';
import { allRoutes } from '#core/route.ts';
import { apiClient, type ApiClient } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

const shopRoutes = () => allRoutes().filter((route) => route.right !== 'public');

/** The routes whose answer to an empty request is not what `fits` wants. */
async function misfits(api: ApiClient, routes: { method: string; path: string }[], fits: (status: number) => boolean) {
  const found = [];
  for (const { method, path } of routes) {
    const response = await api.send(method, path.replace(/:\w+/g, 'none'), method === 'GET' ? undefined : {});
    await response.arrayBuffer();
    if (!fits(response.status)) found.push(`${method} ${path}: ${response.status}`);
  }
  return found;
}

it('is public only for signing in', () => {
  const open = allRoutes().filter(({ right, path }) => right === 'public' && !path.startsWith('/auth/'));
  expect(open.map(({ path }) => path)).toEqual(['/shops']);
});

it('turns away strangers, and staff without its right', async () => {
  const shop = await server.openShop();
  const nobody = await shop.addStaff('SALESMAN', { permissions: { modules: {}, special: {} } });
  expect(await misfits(apiClient(server.url), shopRoutes(), (status) => status === 401)).toEqual([]);
  expect(
    await misfits(
      nobody,
      shopRoutes().filter(({ right }) => right !== 'anyStaff'),
      (status) => status === 403,
    ),
  ).toEqual([]);
});

it('does not break on an empty request in an empty shop', async () => {
  expect(await misfits(await server.openShop(), allRoutes(), (status) => status < 500)).toEqual([]);
});
