/*
 * Builds the after-sales tables: exchanges and returns, the reasons for returns, warranty claims
 * and repair jobs. Each run function reads its records for the requested period, works out the
 * figures it needs and hands plain rows to table with a description of the columns. Filters work
 * in two ways: some narrow the records before grouping, while others are only marked on a column
 * with filteredBy and the rows go in whole. The exported families tie each function to its code,
 * filters and rights.
 */
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { withBrands } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { supplierStatusOf } from '#claims/claimViews.ts';
import { claims } from '#claims/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { closedRepairs } from '#gst/outward.ts';
import { brands } from '#masters/records.ts';
import { repairJobs } from '#repair/records.ts';
import { creditNotesOf, returnedLinesOf, sumField } from '#sales/figures.ts';
import { suppliers } from '#suppliers/records.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { passes } from '../soldPairs.ts';
import { filteredBy, grouped, highestFirst, linkTo, shareOf, table } from '../table.ts';

function exchangeRegister(shop: ShopContext, { period, type, reason }: ReportRequest) {
  const notes = creditNotesOf(shop, period);
  // Grouping the returned lines once lets each note find its articles by id. A note without lines
  // keeps its row, with the article text left undefined.
  const lines = Map.groupBy(returnedLinesOf(shop, period), ({ creditNoteId }) => creditNoteId);
  const rows = notes.map((note) => ({
    ...note,
    qty: note.pairs,
    article: lines
      .get(note.id)
      ?.map(({ articleNo, colour, size }) => `${articleNo} ${colour} ${size}`)
      .join(', '),
  }));
  // The rows go to table unfiltered, so the settlement has to apply type and reason itself;
  // otherwise its sums would cover notes outside the chosen filters. A filter that is not set lets
  // every note through.
  const shown = notes.filter((note) => (!type || note.kind === type) && (!reason || note.reason === reason));
  const settlement = {
    notes: shown.length,
    pairs: sumField(shown, 'pairs'),
    exchange: sumField(shown, 'usedOnExchange'),
    credit: sumField(shown, 'balanceAmount'),
    refund: sumField(shown, 'refundAmount'),
  };
  return {
    ...table(rows, {
      date: 'date',
      number: linkTo('creditNote', 'id'),
      kind: filteredBy('type'),
      invoiceNo: linkTo('invoice', 'invoiceId'),
      customerName: linkTo('customer', 'customerId'),
      article: 'text',
      qty: 'int',
      reason: filteredBy('reason'),
      total: 'money',
      exchangeInvoiceNo: linkTo('invoice', 'exchangeInvoiceId'),
      withinWindow: 'bool',
      staffName: 'text',
    }),
    meta: shop.special('seeTotals') ? { settlement } : {},
  };
}

function returnReasons(shop: ShopContext, request: ReportRequest) {
  // Brands are joined on before the filter, since passes is asked about brandId and categoryId on
  // each line.
  const lines = withBrands(shop, returnedLinesOf(shop, request.period)).filter((line) =>
    passes(request, ['brandId', 'categoryId'], line),
  );
  const allArticles = articles.byId(shop);
  const returned = (own: typeof lines) => ({ pairs: sumField(own, 'qty'), value: sumField(own, 'total') });
  const rows = grouped(
    lines,
    ({ articleId }) => articleId,
    (own, first) => {
      const { articleId } = first;
      // An article that is not in the map takes the number and name from its first returned line.
      const { articleNo, name } = allArticles.get(articleId) ?? first;
      const pairsFor = (why: string) =>
        sumField(
          own.filter(({ reason }) => reason === why),
          'qty',
        );
      // A reason outside these five still counts in pairs, so the columns can add up to less than
      // the row's total. Three pairs back for SIZE and one for DEFECT give pairs 4, SIZE 3, DEFECT
      // 1 and zero elsewhere.
      const reasons = {
        SIZE: pairsFor('SIZE'),
        COLOUR: pairsFor('COLOUR'),
        DEFECT: pairsFor('DEFECT'),
        CHANGED_MIND: pairsFor('CHANGED_MIND'),
        OTHER: pairsFor('OTHER'),
      };
      return { articleId, articleNo, name, ...returned(own), ...reasons };
    },
  );
  const byReason = grouped(
    lines,
    ({ reason }) => reason,
    (own, { reason }) => ({ reason, ...returned(own) }),
  );
  return {
    ...table(rows.toSorted(highestFirst('pairs')), {
      articleNo: linkTo('article', 'articleId'),
      name: 'text',
      pairs: 'int',
      value: 'money',
      SIZE: 'int',
      COLOUR: 'int',
      DEFECT: 'int',
      CHANGED_MIND: 'int',
      OTHER: 'int',
    }),
    sections: {
      byReason: table(byReason.toSorted(highestFirst('pairs')), {
        reason: 'enum',
        pairs: 'int',
        shareBp: shareOf('pairs'),
      }),
    },
  };
}

function warrantyClaims(shop: ShopContext, { period, supplierId, groupBy }: ReportRequest) {
  const [allArticles, allBrands, allSuppliers] = [articles.byId(shop), brands.byId(shop), suppliers.byId(shop)];
  // The brand and supplier names from the masters win over those stored on the claim, which serve
  // only as a fallback. This has to happen before grouping, because the rows are keyed by these
  // names: claims taken under a supplier's old and new name then share one row.
  const taken = claims
    .list(shop, { where: { date: period, supplierId, customerStatus: { not: 'CANCELLED' } } })
    .map((claim) => ({
      ...claim,
      brand: allBrands.get(allArticles.get(claim.articleId ?? '')?.brandId ?? '')?.name ?? claim.brand,
      supplierName: allSuppliers.get(claim.supplierId ?? '')?.name ?? claim.supplierName,
    }));
  const field = groupBy === 'defect' ? 'defectType' : groupBy === 'supplier' ? 'supplierName' : 'brand';
  const rows = grouped(
    taken,
    (claim) => claim[field],
    (own, first) => {
      const counted = (...statuses: string[]) =>
        own.filter((claim) => statuses.includes(supplierStatusOf(shop, claim))).length;
      // A claim without both dates yields an empty array, which flatMap drops, so open claims do
      // not pull the average down. Waits of 10 and 14 days give 12, and a group with no settled
      // claim gets null instead of the NaN of zero divided by zero.
      const waits = own.flatMap(({ supplierSentDate: sent, supplierSettledDate: settled }) =>
        sent && settled ? daysBetween(sent, settled) : [],
      );
      return {
        name: first[field],
        defectType: first.defectType,
        claims: own.length,
        value: sumField(own, 'price'),
        pending: counted('NOT_SENT', 'SENT'),
        accepted: counted('ACCEPTED'),
        rejected: counted('REJECTED'),
        settlementDays: waits.length > 0 ? sumOf(waits, (days) => days) / waits.length : null,
      };
    },
  );
  return table(rows.toSorted(highestFirst('claims')), {
    ...(groupBy === 'defect' ? { defectType: 'enum' } : { name: 'text' }),
    claims: 'int',
    value: 'money',
    pending: 'int',
    accepted: 'int',
    rejected: 'int',
    settlementDays: 'number',
  });
}

function repairRegister(shop: ShopContext, { period }: ReportRequest) {
  // Jobs are picked by their own date, and received adds up all payments on a job whenever they
  // were made. The income in meta comes from closedRepairs instead, so it need not equal the sum
  // of the total column.
  const rows = repairJobs.list(shop, { where: { date: period }, orderBy: 'date' }).map((job) => ({
    ...job,
    services: job.services.map(({ name }) => name),
    received: sumField(job.payments, 'amount'),
  }));
  return {
    ...table(rows, {
      date: 'date',
      number: linkTo('repair', 'id'),
      customerName: linkTo('customer', 'customerId'),
      services: 'text',
      status: filteredBy('status'),
      total: 'money',
      received: 'money',
      promisedDate: 'date',
      deliveredDate: 'date',
      underWarranty: 'bool',
      assignedName: 'text',
    }),
    meta: shop.special('seeTotals') ? { income: sumField(closedRepairs(shop, period), 'total') } : {},
  };
}

export const AFTERSALES_REPORTS: ReportFamily = {
  group: 'AFTERSALES',
  right: 'anyStaff',
  reports: [
    {
      code: 'exchange-register',
      filters: ['from', 'type', 'reason'],
      right: ['returns', 'view'],
      run: exchangeRegister,
    },
    {
      code: 'return-reasons',
      filters: ['from', 'brandId', 'categoryId'],
      right: ['returns', 'view'],
      run: returnReasons,
    },
    {
      code: 'warranty-claims',
      filters: ['from', 'supplierId'],
      groupBy: ['brand', 'supplier', 'defect'],
      right: ['claims', 'view'],
      run: warrantyClaims,
    },
  ],
};

export const REPAIR_REPORTS: ReportFamily = {
  group: 'REPAIR',
  right: ['repair', 'view'],
  applies: ({ settings }) => settings.lines.repair,
  reports: [{ code: 'repair-register', filters: ['from', 'status'], run: repairRegister }],
};
