/*
 * Checks the requests that save a shop's master data and derives the types of the saved entries
 * from the same schemas. A request schema extends `entry` with its own members, and `Saved` turns
 * that schema's output into the record, so a member added to a request appears in its record as
 * well.
 */
import { z } from 'zod';
import { MAX_GST_BP, TAX_KINDS } from '../gst.ts';
import { ARTICLE_KINDS, GENDERS, LOCATION_KINDS, SCALE_FITS, SIZE_SYSTEMS } from '../masters.ts';
import { id, optionalText, orNull, requiredText } from './fields.ts';

/** With an `id` the request changes that entry; without one it adds an entry. */
const entry = (nameLength: number) => z.object({ id: id.nullish(), name: requiredText(nameLength) });
/**
 * Built on the output, where defaults are filled in, so `active` is a plain boolean here. The `id`
 * that a request may lack is required.
 */
type Saved<Request extends z.ZodType> = Omit<z.output<Request>, 'id'> & { id: string };

/**
 * The default holds for changes too: a request that leaves it out parses as true, so an entry that
 * is switched off must be sent with false to stay so.
 */
const active = z.boolean().default(true);
/**
 * "7w" becomes "7W". An empty list passes here; a size chart adds its own minimum of one.
 */
const sizes = z.array(requiredText(10).toUpperCase()).max(60);

export const saveBrandRequest = entry(80).extend({
  warrantyDays: orNull(z.int().min(0).max(3650)),
  isiLicence: optionalText(30),
  active,
});
export type Brand = Saved<typeof saveBrandRequest>;

export const saveCategoryRequest = entry(80).extend({
  kind: z.enum(ARTICLE_KINDS).default('FOOTWEAR'),
  gender: orNull(z.enum(GENDERS)),
  sizeScaleId: orNull(id),
  hsn: orNull(z.string().regex(/^\d{1,8}$/)),
  taxKind: z.enum(TAX_KINDS).default('FOOTWEAR'),
  gstRateBp: z.int().min(0).max(MAX_GST_BP).default(0),
  active,
});
/** Only the built-in categories and size charts have a `code`, which names their translated label. */
export type Category = Saved<typeof saveCategoryRequest> & { code: string | null };

export const saveSizeScaleRequest = entry(60).extend({
  system: z.enum(SIZE_SYSTEMS).default('UK'),
  fit: z.enum(SCALE_FITS).default('NONE'),
  sizes: sizes.min(1),
  active,
});
export type SizeScale = Saved<typeof saveSizeScaleRequest> & { code: string | null; builtIn: boolean };

export const saveSetRatioRequest = entry(80).extend({
  sizeScaleId: orNull(id),
  sizes,
  pairs: z.array(z.int().min(1).max(999)).max(60),
  active,
});
export type SetRatio = Saved<typeof saveSetRatioRequest>;

/**
 * Upper case comes before the pattern, so "#ff8800" passes as "#FF8800"; the other way round it
 * would fail.
 */
export const saveColourRequest = entry(40).extend({
  hex: orNull(
    z
      .string()
      .toUpperCase()
      .regex(/^#[0-9A-F]{6}$/),
  ),
});
export type Colour = Saved<typeof saveColourRequest>;

export const saveLocationRequest = entry(80).extend({
  kind: z.enum(LOCATION_KINDS).default('GODOWN'),
  address: optionalText(200),
  isDefault: z.boolean().default(false),
  active,
});
export type Location = Saved<typeof saveLocationRequest>;

export interface CatalogMasters {
  brands: Brand[];
  categories: Category[];
  scales: SizeScale[];
  ratios: SetRatio[];
  colours: Colour[];
  locations: Location[];
  seasons: string[];
}
