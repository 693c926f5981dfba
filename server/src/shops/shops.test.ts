import type { UserSignIn } from '@mirvo/domain/api/auth.ts';
import { saveSettingsRequest, type Shop } from '@mirvo/domain/api/shop.ts';
import { expect, it } from 'vitest';
import { auditEntries } from '#core/audit.ts';
import { apiClient, bearer, failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

it('starts a shop with settings that can be saved as they are, and no GST without a GSTIN', async () => {
  const shop = await server.openShop({ name: 'new style shoe mart', gstin: null });
  const { settings, invoicePrefix } = await shop.get<Shop>('/shops/current');
  expect(saveSettingsRequest.parse(settings)).toEqual(settings);
  expect([settings.gstMode, invoicePrefix]).toEqual(['UNREGISTERED', 'NS']);
});

it('saves only the keys that were sent, and logs those that changed', async () => {
  const shop = await server.openShop({ settings: { upiId: 'metro@upi' } });
  const before = await shop.get<Shop>('/shops/current');
  await shop.put('/shops/current', { city: 'Kochi', lastDayClosed: '2099-01-01' });
  await shop.put('/shops/current/settings', { exchangeDays: 15, refundAllowed: before.settings.refundAllowed });
  expect((await failureOf(shop.put('/shops/current/settings', { ageBuckets: [90, 60, 180] }))).code).toBe('VALIDATION');

  expect(await shop.get('/shops/current')).toEqual({
    ...before,
    city: 'Kochi',
    settings: { ...before.settings, exchangeDays: 15 },
  });
  expect(server.inShop(shop, (books) => auditEntries.first(books, { newestFirst: true }))).toMatchObject({
    summaryCode: 'SETTINGS_EDIT',
    summaryParams: { keys: ['exchangeDays'] },
  });
});

it('makes a shop once when the answer is lost, but another of the same name later', async () => {
  const stranger = apiClient(server.url);
  const { userToken } = await stranger.post<UserSignIn>('/auth/review', { code: server.reviewCode });
  const user = apiClient(server.url, bearer(userToken));
  const lines = { retail: true, wholesale: false, production: false, repair: false };
  const profile = { name: 'Agra Shoes', phone: '9876543210', state: 'Delhi', stateCode: '07', gstin: null };
  const make = async () => (await user.post<Shop>('/shops', { ...profile, lines, language: 'en' })).id;
  const shopId = await make();
  expect(await make()).toBe(shopId);
  await user.post('/auth/shop-session', { shopId, device: { kind: 'DESKTOP', name: 'Counter' } });
  expect(await make()).not.toBe(shopId);
});
