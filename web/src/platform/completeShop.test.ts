/*
 * Tests that whatever a server leaves out of a shop is filled in, so that the screens find every
 * setting.
 */
import { expect, it } from 'vitest';
import { completeShop } from './completeShop.ts';

const bare = { id: 's1', name: 'Anand Footwear', code: 'ANAND', createdAt: '2026-01-01T00:00:00.000Z' };

it('gives a shop of few words every setting that the screens read', () => {
  const shop = completeShop(bare);
  expect(shop).toMatchObject({ ...bare, gstin: null, setupStep: 0 });
  expect(shop.settings).toMatchObject({ bankAccounts: [], autoLockMinutes: 5, lines: { repair: true } });
});

it('keeps what the server says, and fills in the members that a setting lacks', () => {
  const label = { up: 2, showMrp: false } as const;
  // A record is completed member by member, an array is taken whole, and null counts as left out.
  const { settings } = completeShop({ ...bare, settings: { label, ageBuckets: [30, 60, 90], priceCodeWord: null } });
  expect(settings.label).toEqual({ ...label, size: '50x25', showShop: true, showColour: true, priceCode: false });
  expect(settings.ageBuckets).toEqual([30, 60, 90]);
});

it('takes the usual paper for a size that this version cannot print', () => {
  // `JSON.parse` answers `any`, which lets sizes that the types do not know past the type check.
  const newer = JSON.parse('{"label":{"size":"70x30"},"invoiceTemplate":"A6"}');
  const { settings } = completeShop({ ...bare, settings: newer });
  expect(settings).toMatchObject({
    label: { size: '50x25' },
    invoiceTemplate: completeShop(bare).settings.invoiceTemplate,
  });
});
