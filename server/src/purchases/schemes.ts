/*
 * Works out how far the shop has come in a supplier's reward scheme, what reward that earns, and
 * how much of it the supplier has already credited. Progress is not stored: `schemeView` counts it
 * anew from purchases and debit notes, so a later return lowers it without any change to the
 * scheme. Only the terms, the status and the credits are kept. Creating, editing, crediting and
 * changing status end in `save`, which announces the change and answers with a fresh view. A money
 * credit lives both in the supplier's ledger and on the scheme, so the two must be written
 * together.
 */
import { randomUUID } from 'node:crypto';
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type {
  SaveSchemeRequest,
  SchemeCredit,
  SchemeListQuery,
  SchemeSlab,
  SupplierScheme,
  SupplierSchemeView,
} from '@mirvo/domain/api/supplierSchemes.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { applyBp, BP_SCALE, sumOf } from '@mirvo/domain/gst.ts';
import { withBrands } from '#articles/pairs.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { brands } from '#masters/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { debitNotes, purchases, type StoredScheme, supplierSchemes, type TaxedLine } from './records.ts';

/**
 * Billed pairs, or their value before GST, of the supplier's bills that are dated in the scheme's period, whenever the
 * goods came. A return counts with its bill, or by its own date when it has none. Sale-or-return stock is not bought, so
 * it does not count.
 */
function achievedOf(shop: ShopContext, { supplierId, brandId, basis, fromDate, toDate }: SupplierScheme): number {
  // The period includes both its end days. Dates are compared as strings, which needs them written
  // year first.
  const bills = purchases
    .list(shop, { where: { supplierId, status: 'ACTIVE', consignment: false } })
    .filter(({ date, billDate }) => fromDate <= (billDate ?? date) && (billDate ?? date) <= toDate);
  // The two lists cannot overlap: the first holds notes tied to a counted bill, the second notes
  // without a bill. A note on a bill outside the period is left out, even when its own date falls
  // inside.
  const notes = [
    ...debitNotes.list(shop, { where: { purchaseId: { in: bills.map((bill) => bill.id) } } }),
    ...debitNotes.list(shop, { where: { supplierId, date: { from: fromDate, to: toDate }, purchaseId: null } }),
  ];
  const counted = (line: TaxedLine) =>
    brandId && line.brandId !== brandId ? 0 : line[basis === 'PAIRS' ? 'qty' : 'taxable'];
  const sum = (documents: readonly { lines: TaxedLine[] }[]) =>
    sumOf(
      withBrands(
        shop,
        documents.flatMap(({ lines }) => lines),
      ),
      counted,
    );
  // Returns without a bill can outweigh the bills: 10 pairs bought and 12 returned count as 0, not
  // -2.
  return Math.max(0, sum(bills) - sum(notes));
}

/**
 * At most one of the two claims is above zero, and without a slab both are 0. A percentage slab
 * worth a tenth of `BP_SCALE` on purchases of 50,000 gives a claim of 5,000.
 */
function claimOf(shop: ShopContext, scheme: SupplierScheme, slab: SchemeSlab | null) {
  // A percentage is always of money, also where the target is counted in pairs.
  if (slab?.kind === 'PERCENT')
    return { claimDue: applyBp(achievedOf(shop, { ...scheme, basis: 'VALUE' }), slab.value), claimFreePairs: 0 };
  return {
    claimDue: slab?.kind === 'AMOUNT' ? slab.value : 0,
    claimFreePairs: slab?.kind === 'FREE_PAIRS' ? slab.value : 0,
  };
}

function schemeView(shop: ShopContext, { credits, ...scheme }: StoredScheme): SupplierSchemeView {
  const achieved = achievedOf(shop, scheme);
  // The searches below rely on rising `reach`. With slabs at 100 and 200 and 150 achieved, the
  // next is 200, the reached one 100, progress three quarters and 50 still to go. Only the highest
  // slab reached pays; lower ones are not added.
  const slabs = scheme.slabs.toSorted((a, b) => a.reach - b.reach);
  const nextSlab = slabs.find((slab) => slab.reach > achieved) ?? null;
  const slabReached = slabs.findLast((slab) => slab.reach <= achieved) ?? null;
  // Past the last slab the target stays at that slab and progress is full. It is 0 only without
  // slabs, and then nothing is divided by it.
  const target = (nextSlab ?? slabReached)?.reach ?? 0;
  const { claimDue, claimFreePairs } = claimOf(shop, scheme, slabReached);
  const received = sumOf(credits, (credit) => credit.amount ?? 0);
  const receivedFreePairs = sumOf(credits, (credit) => credit.freePairs ?? 0);
  return {
    scheme,
    supplierName: suppliers.get(shop, scheme.supplierId).name,
    brandName: brands.find(shop, scheme.brandId)?.name ?? null,
    progress: {
      state: shop.today < scheme.fromDate ? 'UPCOMING' : shop.today > scheme.toDate ? 'ENDED' : 'RUNNING',
      daysLeft: Math.max(0, daysBetween(shop.today, scheme.toDate)),
      achieved,
      target,
      progressBp: nextSlab ? Math.floor((achieved * BP_SCALE) / target) : BP_SCALE,
      toNext: Math.max(0, target - achieved),
      nextSlab,
      slabReached,
      claimDue,
      claimFreePairs,
      received,
      receivedFreePairs,
      difference: Math.max(0, claimDue - received),
      freePairsDifference: Math.max(0, claimFreePairs - receivedFreePairs),
    },
  };
}

export function listSchemes(shop: ShopContext, where: SchemeListQuery = {}): SupplierSchemeView[] {
  return supplierSchemes.list(shop, { where, orderBy: 'toDate' }).map((scheme) => schemeView(shop, scheme));
}

function save(shop: ShopContext, scheme: StoredScheme): SupplierSchemeView {
  shop.emit('supplierScheme.changed');
  return schemeView(shop, supplierSchemes.put(shop, scheme));
}

/**
 * Guards editing and crediting. Status changes and deletion bypass it, as a closed scheme must
 * still be able to reopen.
 */
function openScheme(shop: ShopContext, id: string): StoredScheme {
  const scheme = supplierSchemes.get(shop, id);
  if (scheme.status === 'CLOSED') throw refusal('VALIDATION');
  return scheme;
}

export function saveScheme(shop: ShopContext, { id, ...fields }: SaveSchemeRequest): SupplierSchemeView {
  const { slabs } = fields;
  if (fields.toDate < fields.fromDate) throw refusal('SCHEME_DATES_INVALID');
  const overWhole = slabs.some((slab) => slab.kind === 'PERCENT' && slab.value > BP_SCALE);
  // Two slabs with the same `reach` would leave it to their order which one pays.
  if (overWhole || !allDifferent(slabs.map((slab) => String(slab.reach)))) throw refusal('SCHEME_SLABS_INVALID');
  // Called for its check alone; the result is not used.
  if (fields.brandId) brands.get(shop, fields.brandId);
  if (!id) return save(shop, { ...fields, id: randomUUID(), status: 'ACTIVE', credits: [] });
  const before = openScheme(shop, id);
  // Status and credits come from the stored scheme. The supplier is put back last, because credits
  // already booked stand in that supplier's ledger.
  return save(shop, { ...before, ...fields, supplierId: before.supplierId });
}

export function setSchemeStatus(shop: ShopContext, id: string, status: SupplierScheme['status']): SupplierSchemeView {
  return save(shop, { ...supplierSchemes.get(shop, id), status });
}

/** Free pairs are only noted here: they reach the stock with the goods receipt that brings them. */
export function bookSchemeCredit(shop: ShopContext, id: string, credit: SchemeCredit): SupplierSchemeView {
  const scheme = openScheme(shop, id);
  const { name, supplierId } = scheme;
  const { amount = 0, freePairs = 0, date, creditNoteNo: number, note } = credit;
  if (amount + freePairs === 0) throw refusal('SCHEME_CREDIT_EMPTY');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  // Of two people who book the same credit, each saw it still due. The number of its note would tell.
  const { claimDue, claimFreePairs, difference, freePairsDifference } = schemeView(shop, scheme).progress;
  // Applies only once a slab has been reached, so an early credit passes. With 1,000 due and 1,000
  // received, another credit without a number is refused, while a numbered one goes on to the
  // duplicate check.
  if (!number && claimDue + claimFreePairs > 0 && difference + freePairsDifference === 0) throw refusal('NOTHING_DUE');
  // Number, money and pairs must all agree, so one note can be booked in parts of different size.
  const isThis = (other: SchemeCredit) =>
    other.creditNoteNo === number && (other.amount ?? 0) === amount && (other.freePairs ?? 0) === freePairs;
  if (number && scheme.credits.some(isThis)) throw refusal('DUPLICATE');
  const source = {
    refType: 'supplierScheme',
    refId: id,
    refNo: number,
    date,
    note,
    noteCode: 'SCHEME_CREDIT_NOTE' as const,
    noteParams: { name, note },
  };
  // Negative, as the credit lowers what the shop owes the supplier. Every refusal comes before
  // this line, so a refused credit leaves no posting.
  supplierLedger.post(shop, source, { partyId: supplierId, account: 'MONEY', type: 'SCHEME_CREDIT', amount: -amount });
  audit(shop, 'SCHEME_CREDIT', { name, number, amount, freePairs }, { entity: 'supplierScheme', entityId: id });
  return save(shop, { ...scheme, credits: [...scheme.credits, credit] });
}

export function deleteScheme(shop: ShopContext, id: string): void {
  const { name, credits } = supplierSchemes.get(shop, id);
  // Ledger postings of credits refer to the scheme by its id, so it has to stay.
  if (credits.length > 0) throw refusal('SCHEME_HAS_CREDITS');
  supplierSchemes.remove(shop, id);
  audit(shop, 'SCHEME_DELETE', { name }, { entity: 'supplierScheme', entityId: id });
  shop.emit('supplierScheme.changed');
}
