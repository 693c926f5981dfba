/*
 * Runs shops through the HTTP API of a test server and checks what creating and editing them
 * leaves behind: the GST mode, the audit log and the bill prefixes. Each test opens its own shop,
 * and the steps within a test build on the state left by the ones before.
 */
import type { UserSignIn } from '@mirvo/domain/api/auth.ts';
import type { Gstr1Summary } from '@mirvo/domain/api/gst.ts';
import type { InvoiceView, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import { saveSettingsRequest, type Shop } from '@mirvo/domain/api/shop.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { expect, it } from 'vitest';
import { auditEntries } from '#core/audit.ts';
import { apiClient, bearer, failureOf } from '#testing/apiClient.ts';
import { addArticle, offlineSaleOf, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

it('starts a shop with settings that can be saved as they are, and no GST without a GSTIN', async () => {
  const shop = await server.openShop({ name: 'new style shoe mart', gstin: null });
  const { settings } = await shop.get<Shop>('/shops/current');
  // Parsing must neither refuse nor drop a default, or a client that sends the settings back
  // unchanged would fail or lose some.
  expect(saveSettingsRequest.parse(settings)).toEqual(settings);
  expect(settings.gstMode).toBe('UNREGISTERED');
});

it('charges GST from the first GSTIN until it is taken out, and offline bills as their counter knew it', async () => {
  const shop = await server.openShop({ gstin: null });
  const pair = (await addArticle(shop)).pair();
  const taxModeNow = async () => (await sell(shop, [pair])).invoice.taxMode;
  const save = async (gstin: string | null) =>
    (await shop.put<Shop>('/shops/current', { name: 'Metro', gstin })).settings.gstMode;
  // Taken while the shop has no GSTIN, to stand for what an offline counter still knows later.
  const settings = pricingSettingsOf(await shop.get<Shop>('/shops/current'));

  expect(await taxModeNow()).toBe('NONE');
  expect(await save('32ABCDE1234F1Z5')).toBe('REGULAR');
  expect(await taxModeNow()).toBe('GST');
  // Sent when the shop already charges GST, but made under the earlier settings, so it must stay
  // without tax.
  const late = offlineSaleOf([pair], { proposedSerial: 3, asMade: { pairs: [pair], offers: [], settings } });
  const { id } = (await shop.post<SavedInvoice>('/sales/invoices', late)).invoice;
  const { invoice } = await shop.get<InvoiceView>(`/sales/invoices/${id}`);
  expect(invoice.taxMode).toBe('NONE');
  const period = { from: invoice.date, to: invoice.date };
  expect((await shop.get<Gstr1Summary>('/gst/gstr1', period)).hsn).toHaveLength(1);

  await shop.put('/shops/current/settings', { gstMode: 'UNREGISTERED' });
  // One GSTIN replaces another here, so the mode set by hand just before must survive.
  expect(await save('32ABCDE1234F1Z6')).toBe('UNREGISTERED');
  await shop.put('/shops/current/settings', { gstMode: 'REGULAR' });
  // The awaits in the array run in order, so the last sale is made after the GSTIN is gone.
  expect([await save('32ABCDE1234F1Z5'), await save(null), await taxModeNow()]).toEqual([
    'REGULAR',
    'UNREGISTERED',
    'NONE',
  ]);
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  expect([await save('32ABCDE1234F1Z5'), await save(null)]).toEqual(['COMPOSITION', 'COMPOSITION']);
});

it('saves only the keys that were sent, and logs those that changed', async () => {
  const shop = await server.openShop({ settings: { upiId: 'metro@upi' } });
  const before = await shop.get<Shop>('/shops/current');
  // The later comparison expects lastDayClosed unchanged: a client cannot set it through this
  // route.
  await shop.put('/shops/current', { city: 'Kochi', lastDayClosed: '2099-01-01' });
  // refundAllowed is sent with the value it has, so only exchangeDays may appear in the log.
  await shop.put('/shops/current/settings', { exchangeDays: 15, refundAllowed: before.settings.refundAllowed });
  // The buckets are out of order, 90 before 60, and the refusal must leave the settings as they
  // were.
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

it('makes a shop once when the answer is lost, but another of the same name later, whose bills have other numbers', async () => {
  const stranger = apiClient(server.url);
  const { userToken } = await stranger.post<UserSignIn>('/auth/review', { code: server.reviewCode });
  const user = apiClient(server.url, bearer(userToken));
  const lines = { retail: true, wholesale: false, production: false, repair: false };
  const profile = { name: 'Agra Shoes', phone: '9876543210', state: 'Delhi', stateCode: '07', gstin: null };
  const make = (name = profile.name) => user.post<Shop>('/shops', { ...profile, name, lines, language: 'en' });
  const { id: shopId, invoicePrefix } = await make();
  // No device has opened the shop yet, so the same request gets the same shop back.
  expect([(await make()).id, invoicePrefix]).toEqual([shopId, 'AS']);
  // Registers a device in the shop, after which an equal request counts as a new shop.
  await user.post('/auth/shop-session', { shopId, device: { kind: 'DESKTOP', name: 'Counter' } });
  expect((await make()).id).not.toBe(shopId);
  const prefixes = [];
  for (const name of ['new style shoe mart', 'Agra-Sandals', 'जूता घर', 'चप्पल घर'])
    prefixes.push((await make(name)).invoicePrefix);
  // The two Agra Shoes hold AS and AA, so Agra-Sandals gets AB. A name without Latin letters gives
  // an empty prefix; the second such name finds that taken and falls back to S with the first free
  // letter.
  expect(prefixes).toEqual(['NS', 'AB', '', 'SA']);
});
