import { z } from 'zod';
import { articleFields, type VariantRecord } from './articles.ts';
import { bookDate, id, optionalText, orNull, paise, requiredText } from './fields.ts';
import { saveOfferRequest } from './offers.ts';
import { invoicePrefix, saveSettingsRequest } from './shop.ts';

export interface OfflineVariant extends VariantRecord {
  /** Suppliers' barcodes linked to the same pair. */
  altBarcodes: string[];
  seconds: number;
}

export interface OfflineCatalogue {
  variants: OfflineVariant[];
}

/** Where the signed-in device's bill series stands. */
export interface NextNumber {
  series: string;
  fyCode: string;
  next: number;
}

/** Gives up the number of a discarded offline bill, so that the series has no gap. */
export const voidNumberRequest = z.object({
  serial: z.int().min(1),
  /** As printed. */
  prefix: invoicePrefix.optional(),
  date: bookDate,
  reason: requiredText(500),
});
export type VoidNumberRequest = z.infer<typeof voidNumberRequest>;

const { shape: article } = articleFields;
const { shape: settings } = saveSettingsRequest.required();

/** The pair of a line as the device had it. The MRP is the one that it sold at. */
const knownPair = z.object({
  articleId: id,
  articleNo: article.articleNo,
  name: article.name,
  brandId: article.brandId,
  categoryId: article.categoryId,
  kind: article.kind,
  colour: requiredText(40),
  size: requiredText(10),
  barcode: optionalText(60),
  mrp: paise.min(1),
  oldMrp: orNull(paise),
  oldMrpQty: z.int(),
  hsn: article.hsn,
  taxKind: article.taxKind,
  gstRateBp: article.gstRateBp,
  status: article.status,
  season: article.season,
});
export type KnownPair = z.output<typeof knownPair>;

/** A part that cannot be read takes neither the others with it nor the bill. */
const ifReadable = <Part extends z.ZodType>(part: Part) => part.optional().catch(undefined);

/**
 * All that a device knew when it made a bill without the server. The bill is booked by that, since the shop may have
 * changed any of it before the bill arrives, or even lost it: by undoing an import, say, or by restoring a backup.
 */
export const asMade = z.object({
  cashierId: ifReadable(orNull(id)),
  customer: ifReadable(
    orNull(
      z.object({
        id,
        name: requiredText(120),
        phone: optionalText(20),
        address: optionalText(300),
        city: optionalText(80),
        gstin: optionalText(15),
        stateCode: optionalText(2),
      }),
    ),
  ),
  /** When it worked out the price, which stands until the bill is saved. */
  pricedAt: ifReadable(z.iso.datetime()),
  /** What each line came to. It counts if only the server knew the terms for that. */
  lineTotals: ifReadable(z.array(paise)),
  /** One for each line. */
  pairs: ifReadable(z.array(ifReadable(knownPair))),
  /** Those that the bill got. */
  offers: ifReadable(z.array(saveOfferRequest.extend({ id }))),
  settings: ifReadable(
    z.object({
      retailPriceInclusive: settings.retailPriceInclusive,
      footwearGstRules: settings.footwearGstRules.readonly(),
      gstMode: settings.gstMode,
      roundingStepRupees: z.int().min(0).max(10),
      secondsDiscountBp: settings.secondsDiscountBp,
      shopStateCode: z.string().nullable(),
    }),
  ),
});
export type AsMade = z.output<typeof asMade>;
