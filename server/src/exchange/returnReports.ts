/*
 * Builds the return reports of a period: articles and brands most often returned, a line-by-line
 * register, salesmen compared, and how the credit was settled. Each report reads active records
 * dated in the range, then groups and sums them in memory without writing anything. The article
 * and salesman reports set credit note lines against invoice lines and share one helper for their
 * figures. The register joins lines to their notes, while the settlement works from the notes
 * alone.
 */
import {
  REGISTER_LINE_MEMBERS,
  type ArticleReturns,
  type CreditSettlement,
  type ReturnFigures,
  type ReturnRegister,
  type ReturnRegisterFilter,
  type ReturnRegisterRow,
  type ReturnReportRange,
  type SalesmanReturns,
} from '@mirvo/domain/api/creditNotes.ts';
import { countReasons } from '@mirvo/domain/exchange.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { withBrands } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { brands } from '#masters/records.ts';
import { invoiceLines } from '#sales/records.ts';
import { wholeLines } from './creditNoteViews.ts';
import { creditNoteLines, creditNotes, type StoredCreditNote, type ReturnedLine } from './records.ts';

/** Sales and returns both count on their own dates, and cancelled ones not at all. */
const within = ({ from, to }: ReturnReportRange) => ({ date: { from, to }, status: 'ACTIVE' }) as const;

/**
 * Lines may carry money but no pairs, as when a free pair's credit falls on a second line, so such
 * a line raises `value` and leaves `pairs` alone. The return rate is measured against the pairs
 * sold, but the size share against the pairs returned.
 */
function figuresOf(lines: readonly ReturnedLine[], soldPairs = 0): ReturnFigures {
  const reasons = countReasons(lines);
  const pairs = sumOf(lines, (line) => line.qty);
  return {
    pairs,
    value: sumOf(lines, (line) => line.total),
    soldPairs,
    returnRateBp: shareBp(pairs, soldPairs),
    sizeShareBp: shareBp(reasons.SIZE ?? 0, pairs),
    reasons,
  };
}

/**
 * Whichever field is summed arrives as `total`, so the map holds pairs or money depending on
 * `field`. A salesman without sales in the range has no entry, and callers must supply the zero.
 */
function soldBySalesman(shop: ShopContext, range: ReturnReportRange, field: 'qty' | 'total') {
  const sums = invoiceLines.sumBy(shop, field, ['salesmanId'], { where: within(range) });
  return new Map(sums.map(({ salesmanId, total }) => [salesmanId, total]));
}

export function articleReturns(shop: ShopContext, range: ReturnReportRange): ArticleReturns {
  const lines = withBrands(shop, creditNoteLines.list(shop, { where: within(range), newestFirst: true }));
  // Summed by article and brand together, so one query serves both lists. An article with sums of
  // 30 and 10 under two brands comes to 40 when grouped by article.
  const soldPairs = withBrands(
    shop,
    invoiceLines.sumBy(shop, 'qty', ['articleId', 'brandId'], { where: within(range) }),
  );
  const brandName = (id: string | null) => brands.find(shop, id)?.name ?? null;

  // Groups start from the returned lines, so an article that sold without any return is not
  // listed. The first line of a group labels its row. More pairs rank higher and value only breaks
  // a tie: 3 pairs worth 1500 come before 2 worth 4000.
  function mostReturned<Label>(group: 'articleId' | 'brandId', label: (line: ReturnedLine) => Label) {
    const sold = Map.groupBy(soldPairs, (sum) => sum[group]);
    return [...Map.groupBy(lines, (line) => line[group])]
      .flatMap(([key, same]) =>
        same[0]
          ? [
              {
                ...label(same[0]),
                ...figuresOf(
                  same,
                  sumOf(sold.get(key) ?? [], (sum) => sum.total),
                ),
              },
            ]
          : [],
      )
      .toSorted((a, b) => b.pairs - a.pairs || b.value - a.value);
  }

  // No sold pairs are passed here, so the rates of this result mean nothing and only these three
  // figures are taken.
  const { pairs, value, reasons } = figuresOf(lines);
  return {
    pairs,
    value,
    reasons,
    articles: mostReturned('articleId', (line) => ({
      articleId: line.articleId,
      ...pick(articles.find(shop, line.articleId) ?? line, ['articleNo', 'name']),
      brand: brandName(line.brandId),
    })),
    brands: mostReturned('brandId', ({ brandId }) => ({ brandId, brand: brandName(brandId) })),
  };
}

/**
 * The kind is a property of the note and the reason one of the line, so each list is filtered by
 * its own and the two are joined by note id. The totals are summed from the rows that remain and
 * therefore agree with what is listed.
 */
export function returnRegister(shop: ShopContext, filter: ReturnRegisterFilter): ReturnRegister {
  const where = within(filter);
  const notes = new Map(
    creditNotes.list(shop, { where: { ...where, kind: filter.kind } }).map((note) => [note.id, note]),
  );
  const lines = creditNoteLines.list(shop, {
    where: { ...where, reason: filter.reason },
    orderBy: '-date',
    newestFirst: true,
  });
  const rows = wholeLines(lines).flatMap((line): ReturnRegisterRow[] => {
    const { id: lineId, creditNoteId, salesmanName } = line;
    const note = notes.get(creditNoteId);
    // Lines are not filtered by kind when loaded. With the kind EXCHANGE, a line of a RETURN note
    // finds no note here and drops out.
    if (!note) return [];
    const ofNote = pick(note, ['number', 'kind', 'date', 'invoiceNo', 'noBill', 'withinWindow']);
    // The note's members are spread after the line's, so they win where both have the same name.
    return [{ ...pick(line, REGISTER_LINE_MEMBERS), ...ofNote, lineId, creditNoteId, salesmanName }];
  });
  const sum = (field: 'qty' | 'cgst' | 'sgst' | 'igst' | 'total') => sumOf(rows, (row) => row[field]);
  // A note with three rows counts once.
  const noteCount = new Set(rows.map((row) => row.creditNoteId)).size;
  return {
    rows,
    totals: {
      notes: noteCount,
      pairs: sum('qty'),
      cgst: sum('cgst'),
      sgst: sum('sgst'),
      igst: sum('igst'),
      total: sum('total'),
    },
  };
}

/** Those whose pairs never came back are listed too, for comparison, unless nobody's did. */
export function salesmanReturns(shop: ShopContext, range: ReturnReportRange): SalesmanReturns[] {
  // Lines credited without a bill have a null salesman, so they form a group of their own, whose
  // name is null.
  const returned = Map.groupBy(creditNoteLines.list(shop, { where: within(range) }), (line) => line.salesmanId);
  if (returned.size === 0) return [];
  const pairsSold = soldBySalesman(shop, range, 'qty');
  const valueSold = soldBySalesman(shop, range, 'total');
  // A salesman can have returns in the range for pairs sold before it. With 0 sold and 2 returned,
  // his net is -2 pairs.
  return [...new Set([...returned.keys(), ...pairsSold.keys()])]
    .map((salesmanId) => {
      const { pairs, value, soldPairs, returnRateBp, reasons } = figuresOf(
        returned.get(salesmanId) ?? [],
        pairsSold.get(salesmanId),
      );
      const soldValue = valueSold.get(salesmanId) ?? 0;
      return {
        salesmanId,
        salesmanName: staffMembers.find(shop, salesmanId)?.name ?? null,
        soldPairs,
        soldValue,
        returnedPairs: pairs,
        returnedValue: value,
        returnRateBp,
        netPairs: soldPairs - pairs,
        netValue: soldValue - value,
        reasons,
      };
    })
    .toSorted((a, b) => b.returnedPairs - a.returnedPairs || b.soldPairs - a.soldPairs);
}

function noteSums(notes: readonly StoredCreditNote[]) {
  return { notes: notes.length, pairs: sumOf(notes, (note) => note.pairs), total: sumOf(notes, (note) => note.total) };
}

export function creditSettlement(shop: ShopContext, range: ReturnReportRange): CreditSettlement {
  const notes = creditNotes.list(shop, { where: within(range) });
  // A kind without notes has no group at all, so the empty defaults make its sums zero.
  const { EXCHANGE = [], RETURN = [] } = Object.groupBy(notes, (note) => note.kind);
  // A mode appears only once a refund used it. Refunds of 300 and 200 in one mode add up to 500,
  // across notes as well as within one.
  const refundByMode: CreditSettlement['refundByMode'] = {};
  for (const { mode, amount } of notes.flatMap((note) => note.refunds))
    refundByMode[mode] = (refundByMode[mode] ?? 0) + amount;
  return {
    ...noteSums(notes),
    late: notes.filter((note) => !note.withinWindow).length,
    noBill: notes.filter((note) => note.noBill).length,
    exchange: sumOf(notes, (note) => note.usedOnExchange),
    credit: sumOf(notes, (note) => note.balanceAmount),
    refund: sumOf(notes, (note) => note.refundAmount),
    udhaarAdjusted: sumOf(notes, (note) => note.udhaarAdjusted),
    refundByMode,
    byKind: { EXCHANGE: noteSums(EXCHANGE), RETURN: noteSums(RETURN) },
  };
}
