import type { VariantBarcode } from '@mirvo/domain/api/stock.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { STOCK_BUCKETS } from '@mirvo/domain/journals.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { getPair } from './pairs.ts';
import { barcodes, variants, type StoredVariant } from './records.ts';

function editVariant(shop: ShopContext, before: StoredVariant, changes: Partial<StoredVariant>): void {
  const after = variants.update(shop, before.id, changes);
  const { colour, size, articleId } = after;
  audit(shop, 'VARIANT_EDIT', { colour, size }, { entity: 'article', entityId: articleId, before, after });
  shop.emit('article.changed');
}

/** Retires a size or brings it back. Retiring is refused while any location holds a pair of it, which it would hide. */
export function setVariantActive(shop: ShopContext, variantId: string, active: boolean): void {
  const variant = variants.get(shop, variantId);
  if (variant.active === active) return;
  const held = stockLevels
    .list(shop, { where: { variantId } })
    .flatMap((level) => STOCK_BUCKETS.map((bucket) => level[bucket]));
  const qty = sumOf(held, (pairs) => Math.max(0, pairs));
  if (!active && qty > 0) throw refusal('VARIANT_HAS_STOCK', { qty });
  editVariant(shop, variant, { active });
}

/** A pair that comes in, if only from a customer, brings its retired size back. Else nobody could see or sell it. */
export function bringSizeBack(shop: ShopContext, { variantId }: { variantId: string }): void {
  if (variants.find(shop, variantId)?.active !== false) return;
  variants.update(shop, variantId, { active: true });
  shop.emit('article.changed');
}

export function supplierBarcodes(shop: ShopContext, variantId: string): VariantBarcode[] {
  return variants.get(shop, variantId).altBarcodes.map((barcode) => ({ id: barcode, barcode }));
}

/** Makes a further code find the variant. A code that finds it already changes nothing. */
export function addBarcode(shop: ShopContext, variantId: string, code: string): void {
  const variant = variants.get(shop, variantId);
  const barcode = code.trim().toUpperCase();
  if (!barcode) throw refusal('BARCODE_REQUIRED');
  const holder = barcodes.find(shop, barcode);
  if (holder?.variantId === variantId) return;
  if (holder) {
    const { article, variant: other } = getPair(shop, holder.variantId);
    const { colour, size } = other;
    throw refusal('BARCODE_TAKEN', { barcode, articleNo: article.articleNo, colour, size });
  }
  barcodes.insert(shop, { id: barcode, variantId });
  editVariant(shop, variant, { altBarcodes: [...variant.altBarcodes, barcode] });
}

/** A variant's own barcode is on printed tags, and stays. */
export function removeBarcode(shop: ShopContext, barcode: string): void {
  const variant = variants.get(shop, barcodes.get(shop, barcode).variantId);
  if (!variant.altBarcodes.includes(barcode)) throw refusal('NOT_FOUND', { what: 'barcode' });
  barcodes.remove(shop, barcode);
  editVariant(shop, variant, { altBarcodes: variant.altBarcodes.filter((other) => other !== barcode) });
}
