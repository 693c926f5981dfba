/*
 * Checks the pure rules behind the article form: the way from a stored article to the form and
 * back, the error that holds up a step, and the picks that change several fields at once. No
 * component is rendered; forms are built from the defaults plus the few fields that a test is
 * about.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { Category } from '@mirvo/domain/api/masters.ts';
import { expect, test } from 'vitest';
import {
  ARTICLE_FORM_DEFAULTS,
  articleStepError,
  articleToForm,
  buildArticleSaveRequest,
  type ArticleForm,
} from './articleForm.ts';
import { applyArticleCategory, applyUpperMaterial, otherColour, toggleFormSize, withoutColour } from './picks.ts';

const black = { name: 'black', hex: null, photo: null };
const formWith = (fields: Partial<ArticleForm>) => ({ ...ARTICLE_FORM_DEFAULTS, ...fields });
/**
 * The save settings for a user with full rights and no stock. The order of sizeChoices is the
 * order that the request must give its sizes.
 */
const owner = { sizeChoices: ['6', '7', '8'], stockInHand: false, seesCost: true };

// Several values are picked for their edge: a wholesale price of 0 is null in the form, a warranty
// of 0 must not turn into null, and size 8 has no model stock and must not gain an entry.
test('a saved article goes through the form and back unchanged', () => {
  const written = {
    articleNo: 'OX-1',
    name: 'Oxford',
    brandId: 'b',
    categoryId: 'c',
    kind: 'FOOTWEAR',
    gender: 'MEN',
    upper: 'LEATHER',
    sole: 'PU',
    fit: 'WIDE',
    sizeScaleId: 's',
    sizes: ['7', '8'],
    colours: [black],
    photos: ['a.jpg'],
    hsn: '6403',
    taxKind: 'FIXED',
    gstRateBp: 1800,
    mrp: 999_00,
    sizeMrp: { 8: 1099_00 },
    wsp: 0,
    cost: 500_00,
    season: null,
    rack: 'R3',
    supplierId: 'u',
    warrantyDays: 0,
    isi: true,
    isiLicence: 'CM/L-1',
    lowStockQty: null,
    modelStock: { 7: { min: 2, max: 0 } },
    setRatioId: 'r',
    addOnIds: ['socks'],
    notes: 'Runs small',
  } satisfies Partial<Article>;
  const dates = { createdAt: '', nextMrpFrom: null, firstStockedOn: null, lastSoldOn: null };
  const form = articleToForm({
    ...written,
    ...dates,
    id: '1',
    status: 'ACTIVE',
    clearancePrice: null,
    nextMrp: null,
    stockQty: 0,
  });
  expect(buildArticleSaveRequest(form, owner)).toEqual(written);

  const { mrp, sizeMrp, cost, ...unpriced } = written;
  // With stock in hand both MRP fields are left out, and without the right to see it the cost is
  // too. They must be absent, not null.
  expect(buildArticleSaveRequest(form, { ...owner, stockInHand: true, seesCost: false })).toEqual(unpriced);
});

test('the request orders the sizes and drops what no longer applies', () => {
  const form = formWith({
    sizes: ['8', '7'],
    mrp: 900_00,
    sizeWise: true,
    sizeMrp: { 6: 800_00, 7: 900_00 },
    gstRateBp: 500,
    isiLicence: 'L',
    model: { min: { 6: 2, 7: 0 } },
  });
  const request = buildArticleSaveRequest(form, owner);
  // Size 6 is not ticked, and the price of size 7 equals the MRP, so no size price remains.
  // Likewise the model stock loses size 6 and the zero of size 7. Rate and licence go because the
  // tax kind is not FIXED and isi is off.
  expect(request).toMatchObject({ sizes: ['7', '8'], sizeMrp: null, gstRateBp: 0, isiLicence: null, modelStock: null });
  expect(request).not.toHaveProperty('articleNo');
});

test('a cost above the MRP stops only those who can see it', () => {
  const form = formWith({ mrp: 500_00, cost: 600_00 });
  expect([true, false].map((seesCost) => articleStepError(form, 'prices', seesCost))).toEqual([
    'stock.wizard.belowCost',
    null,
  ]);
});

test('the HSN follows the upper, then the category, until it is typed', () => {
  const sandals: Category = {
    id: 'c',
    code: null,
    name: 'Sandals',
    kind: 'FOOTWEAR',
    gender: null,
    sizeScaleId: 's',
    hsn: '6402',
    taxKind: 'FOOTWEAR',
    gstRateBp: 0,
    active: true,
  };
  // The category has no gender, so MEN stays, while the sizes of the scale replace the ticked 1.
  const picked = applyArticleCategory(formWith({ gender: 'MEN', sizes: ['1'] }), sandals, {
    id: 's',
    sizes: ['7', '8'],
  });
  expect(picked).toMatchObject({ hsn: '6402', gender: 'MEN', sizes: ['7', '8'] });

  const leather = applyUpperMaterial(picked, 'LEATHER');
  const typed = { ...leather, hsn: '64039', hsnManual: true };
  const outcomes = [
    applyArticleCategory(leather, sandals),
    applyUpperMaterial(leather, ''),
    applyArticleCategory(typed, sandals),
    applyUpperMaterial(typed, 'TEXTILE'),
  ];
  // Leather turns 6402 into 6403, and neither picking the category again nor clearing the upper
  // brings 6402 back. Once typed, 64039 withstands both kinds of pick.
  expect(outcomes.map((form) => form.hsn)).toEqual(['6403', '6403', '64039', '64039']);
});

test('saved sizes and colours stay, and colours differ by more than case', () => {
  const form = formWith({ sizes: ['7'] });
  // Checks for the same object, not just an equal one: a locked size must cause no change at all.
  expect(toggleFormSize(form, '7', ['7'])).toBe(form);
  expect(withoutColour([black], 'Black', [black])).toEqual([black]);
  expect(otherColour([black], { name: ' BLACK ', hex: null })).toEqual([]);
  expect(withoutColour([black], 'black', [])).toEqual([]);
});
