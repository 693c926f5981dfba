/*
 * Builds variants, lines and carts for tests from plain defaults, each open to overrides.
 */
import type { Variant } from '@mirvo/domain/api/articles.ts';
import { type BillCart, type BillCartItem, type LineChange, newCart, newCartItem } from './cart.ts';

export const testVariant = (facts: Partial<Variant> = {}): Variant => ({
  variantId: 'v1',
  articleId: 'a1',
  articleNo: 'S101',
  name: 'Derby',
  brand: null,
  brandId: null,
  categoryId: null,
  kind: 'FOOTWEAR',
  colour: 'Black',
  size: '8',
  barcode: '48213905',
  mrp: 50000,
  oldMrp: null,
  oldMrpQty: 0,
  hsn: '6403',
  taxKind: 'FOOTWEAR',
  gstRateBp: 0,
  status: 'ACTIVE',
  season: null,
  stock: 5,
  ...facts,
});

/**
 * The overrides come last, so they also win over what newCartItem derives, such as `seconds` from
 * the stock. Two items share the variant id `v1` unless told otherwise, but have different keys.
 */
export const testItem = (facts: Partial<Variant> = {}, line: LineChange = {}): BillCartItem => ({
  ...newCartItem(testVariant(facts), null),
  ...line,
});

export const testCart = (items: BillCartItem[], fields: Partial<BillCart> = {}): BillCart => ({
  ...newCart(),
  items,
  ...fields,
});
