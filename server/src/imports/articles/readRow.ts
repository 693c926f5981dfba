import type { ImportColumn, ImportSheetLayout } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE, SIZE_FIELD_PREFIX } from '@mirvo/domain/imports.ts';
import { GENDERS } from '@mirvo/domain/masters.ts';
import type { StoredArticle } from '#articles/records.ts';
import { countsEachSize } from '../fields.ts';
import { isMatched, type Matching } from '../matchColumns.ts';
import { BARCODE, type RowField, type SheetRow } from '../sheetRow.ts';
import { bare, wordReader } from '../words.ts';
import { nameKey, type Catalogue } from './catalogue.ts';
import { readSizeList } from './sizes.ts';

const MAX_PAIRS = 99_999;
const NO_COLOUR = 'Standard';

export const readGender = wordReader(GENDERS, (texts) => texts.footwear.gender, {
  MEN: 'mens, gents, male',
  WOMEN: 'womens, ladies, female',
  KIDS: 'children, childrens, child, बच्चों, bachche, baccho',
  BOYS: 'लड़कों',
  GIRLS: 'लड़की, लड़कियों',
});

/** The pairs of one size in each of the row's colours, and the cell that they were read from. */
interface SizeCount {
  size: string;
  qty: number;
  field: RowField;
}

function sizesAcross(row: SheetRow, columns: readonly ImportColumn[]): SizeCount[] {
  const counts = columns.flatMap(({ size }) => {
    if (!size) return [];
    const field = `${SIZE_FIELD_PREFIX}${size}` as const;
    const qty = row.count(field, 'QTY_INVALID', MAX_PAIRS);
    return qty === null ? [] : [{ size, qty, field }];
  });
  if (row.isSound && !counts.some(({ qty }) => qty > 0)) row.fail('', 'ROW_NO_SIZES');
  return counts;
}

/** A row that stands for a whole article may leave its sizes to the category's chart, and a bag or polish has only one. */
function sizesListed(row: SheetRow, catalogue: Catalogue, layout: ImportSheetLayout, chart: string[]): SizeCount[] {
  const field = layout === 'VARIANT_ROWS' ? 'size' : 'sizes';
  if (field === 'size' && chart.length !== 1) row.require(field);
  const sizes = row.read(field, 'SIZES_INVALID', (text) => readSizeList(text, catalogue.readSize, chart)) ?? chart;
  if (sizes.length === 0) row.fail(field, 'SIZES_REQUIRED');
  const qty = row.count('qty', 'QTY_INVALID', MAX_PAIRS) ?? 0;
  return sizes.map((size) => ({ size, qty, field }));
}

/** Nobody can tell the sizes of pairs that are counted for the whole article, unless it comes in one. */
function withoutTotals(counts: readonly SizeCount[], colours: readonly string[]) {
  const isShared = counts.length * colours.length > 1;
  return {
    counts: counts.map((count) => ({ ...count, qty: isShared ? 0 : count.qty })),
    pairsOfNoSize: isShared ? (counts[0]?.qty ?? 0) : 0,
  };
}

/** Only commas part colours: "Black/Red" is one shoe. An old article's colours keep their spelling. */
function coloursOf(row: SheetRow, catalogue: Catalogue, existing: StoredArticle | undefined): string[] {
  const field = row.raw('colours') ? 'colours' : 'colour';
  const typed = row
    .raw(field)
    .split(/[,;]/)
    .map((name) => name.trim())
    .filter(Boolean);
  if (typed.some((name) => name.length > 40)) row.fail(field, 'OTHER');
  const saved = existing?.colours.map(({ name }) => name) ?? [];
  if (typed.length === 0 && saved.length > 1) row.fail(field, 'REQUIRED');
  if (typed.length === 0) return [saved[0] ?? NO_COLOUR];
  const spelt = (name: string) => catalogue.colour(name).name;
  return [...new Set(typed.map((name) => saved.find((own) => spelt(own) === spelt(name)) ?? spelt(name)))];
}

/** Whether a list means another article than the shop's own with that number, which Mirvo may have given it. */
function isOther(row: SheetRow, catalogue: Catalogue, existing: StoredArticle): boolean {
  const [name, brand, mrp] = [row.raw('name'), row.raw('brand'), row.money('mrp')];
  if (!name || bare(name) === bare(existing.name)) return false;
  const ownBrand = catalogue.brandOf(existing)?.name;
  const ownMrps = [existing.mrp, ...Object.values(existing.sizeMrp ?? {})];
  return Boolean((brand && ownBrand && catalogue.brand(brand).name !== ownBrand) || (mrp && !ownMrps.includes(mrp)));
}

export type ArticleRow = ReturnType<typeof readArticleRow>;

/** Reads what a row says by itself. What needs the article's other rows is checked with them. */
export function readArticleRow(
  row: SheetRow,
  catalogue: Catalogue,
  layout: ImportSheetLayout,
  { columns, mapping }: Matching,
) {
  const articleNo = row.code('articleNo', 'ARTICLE_NO_INVALID', /^[A-Z0-9 ./_-]{1,30}$/);
  // Many stock registers know an article by its number alone.
  const name = isMatched(mapping, 'name') ? row.text('name', 120) : articleNo;
  const [brandName, categoryName] = [row.text('brand', 80), row.text('category', 80)];
  const brand = brandName === null ? null : catalogue.brand(brandName);
  const category = categoryName === null ? null : catalogue.category(categoryName);

  const number = row.raw('articleNo').toUpperCase();
  const key = number || nameKey(brand?.name, row.raw('name'));
  const [existing, namesake] = number ? [catalogue.byNumber.get(number)] : (catalogue.byName.get(key) ?? []);
  if (existing && number && isOther(row, catalogue, existing))
    row.fail('articleNo', 'ARTICLE_OF_OTHER_NAME', { name: existing.name });
  else if (existing && layout !== 'WIDE_STOCK') row.fail(number ? 'articleNo' : 'name', 'ARTICLE_EXISTS');
  else if (namesake) row.fail('articleNo', 'REQUIRED');
  if (!number) row.require('name');

  const hsn = row.code('hsn', 'HSN_INVALID', /^\d{4,8}$/);
  const chart = catalogue.chartOf(category?.stored ?? catalogue.accessoryOf(hsn))?.sizes ?? [];
  const colours = coloursOf(row, catalogue, existing);
  const counts = layout === 'WIDE_STOCK' ? sizesAcross(row, columns) : sizesListed(row, catalogue, layout, chart);
  const isBySize = layout === 'WIDE_STOCK' || countsEachSize(columns[mapping.qty ?? NOT_IN_FILE]?.header ?? '');
  return {
    row,
    key,
    existing,
    details: {
      articleNo,
      name,
      brand,
      category,
      mrp: row.money('mrp'),
      wsp: row.money('wsp'),
      cost: row.money('cost'),
      hsn,
      gender: row.read('gender', 'GENDER_INVALID', readGender),
      season: row.text('season', 40),
      rack: row.text('rack', 30),
    },
    colours,
    ...(isBySize ? { counts, pairsOfNoSize: 0 } : withoutTotals(counts, colours)),
    barcode: row.code('barcode', 'BARCODE_INVALID', BARCODE),
  };
}
