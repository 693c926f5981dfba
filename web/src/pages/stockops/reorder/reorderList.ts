/*
 * Merges typed quantities into the suggested reorder groups and writes the result out as a printed
 * report or a chat message. Both outputs take the groups that withEdits returns and list only the
 * lines with pairs to order, so they agree with the totals on the screen.
 */
import type { ReorderGroup, ReorderLine } from '@mirvo/domain/api/stockops.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import { currentLanguage, t } from '#platform/messages.ts';
import { colourLabel, pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { printTableReport } from '#topics/print/tableReport.ts';

/** Typed quantities by `reorderLineKey`. */
export type ReorderEdits = Record<string, Record<string, number>>;

/**
 * An article has a line per colour, so its id alone would let the colours share one typed
 * quantity.
 */
export const reorderLineKey = ({ articleId, colour }: ReorderLine): string => `${articleId}|${colour}`;

/** A group as it would be ordered: what was typed stands in place of what was suggested. */
export function withEdits(group: ReorderGroup, edits: ReorderEdits) {
  const lines = group.articles.map((line) => {
    // Typed quantities replace the suggestion as a whole and aren't merged size by size. A line
    // typed down to zeros still counts as typed and doesn't fall back to the need.
    const qty = edits[reorderLineKey(line)] ?? line.need ?? {};
    // Sizes 6: 2 and 7: 3 at a rate of 400 give 5 pairs and a value of 2000. A missing rate makes
    // the value 0.
    return { ...line, qty, pairs: totalPairs(qty), value: totalPairs(qty) * (line.rate ?? 0) };
  });
  // Lines with 0 pairs stay in lines, so they can be typed in again, but not in wanted. A group
  // that came without a value keeps null, which is not the same as a sum of 0.
  return {
    supplierId: group.supplierId,
    title: group.supplierName ?? t('stockops.reorder.noSupplier'),
    lines,
    wanted: lines.filter((line) => line.pairs > 0),
    pairs: sumOf(lines, (line) => line.pairs),
    value: group.value == null ? null : sumOf(lines, (line) => line.value),
  };
}

/**
 * Derived from the function, so a field added to its result shows up in both types.
 */
export type OrderGroup = ReturnType<typeof withEdits>;
export type OrderLine = OrderGroup['lines'][number];

/**
 * Follows the order of the article's sizes and skips those without pairs, for example 6×2  8×1
 * when 7 is 0.
 */
const sizesText = ({ sizes, qty }: OrderLine) =>
  sizes
    .filter((size) => qty[size])
    .map((size) => `${sizeLabel(size)}×${qty[size]}`)
    .join('  ');

/**
 * Groups without pairs get no table. The first three columns are text, and those from the fourth
 * on are marked numeric.
 */
export function printReorderList(groups: readonly OrderGroup[], shopName: string, seeCost: boolean): Promise<void> {
  const headers = [
    t('common.article'),
    t('common.colour'),
    t('stockops.reorder.sizesPairs'),
    t('common.pairs'),
    ...(seeCost ? [t('stockops.reorder.value')] : []),
  ];
  return printTableReport({
    shopName,
    title: t('stockops.reorder.title'),
    lang: currentLanguage(),
    cards: [{ label: t('common.pairs'), value: formatCount(sumOf(groups, (group) => group.pairs)) }],
    tables: groups
      .filter((group) => group.pairs > 0)
      .map((group) => ({
        title: group.title,
        headers,
        numeric: headers.map((_, column) => column >= 3),
        rows: group.wanted.map((line) => [
          `${line.articleNo} ${line.name}`,
          colourLabel(line.colour),
          sizesText(line),
          String(line.pairs),
          formatRupees(line.value, 0),
        ]),
        totals: [
          '',
          '',
          t('common.total'),
          String(group.pairs),
          formatRupees(
            sumOf(group.wanted, (line) => line.value),
            0,
          ),
        ],
      })),
  });
}

/**
 * Asterisks make text bold in WhatsApp. Each wanted line takes two rows, the article with its
 * colour and then the sizes with their sum; lines left out have 0 pairs, so the total still
 * matches.
 */
export function reorderText(group: OrderGroup, shopName: string): string {
  return [
    `*${t('stockops.reorder.waTitle', { shop: shopName })}*`,
    '',
    ...group.wanted.flatMap((line) => [
      `*${line.articleNo}* ${line.name} — ${colourLabel(line.colour)}`,
      `${sizesText(line)}  = ${line.pairs}`,
    ]),
    '',
    `${t('common.total')}: ${pairsText(group.pairs)}`,
  ].join('\n');
}
