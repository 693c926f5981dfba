/*
 * Decides which running offers apply to a bill and how much they take off its lines and its total.
 * The granting steps share one Tally and change it as they go: each grant on a line lowers the
 * value left there, so whatever comes later works on less. Offers that do not stack compete for
 * lines first, stacking ones follow, and bill-value offers read what remains. Evaluating an offer
 * leaves the Tally alone, so competing offers can be tried and compared before one is booked.
 */
import { applyBp, sumOf } from './gst.ts';
import { evaluateOffer, type OfferEvaluation } from './offerDiscounts.ts';
import {
  isGroupOffer,
  isOfferRunning,
  offerScopeMatches,
  type OfferKind,
  type OfferLineInput,
  type OfferTerms,
} from './offerTerms.ts';

export interface OfferContext {
  date: string;
  time?: string | null;
  /**
   * Considered even when it is couponOnly, but it must still be running on the date.
   */
  couponOffer?: OfferTerms | null;
  /** Stands in for the bill's own value in bill-value offers. */
  billValue?: number | null;
}

export interface AppliedOffer {
  id: string;
  name: string;
  kind: OfferKind;
  amount: number;
}

interface OfferLineResult {
  discount: number;
  /** The offer with the largest share on the line. */
  offerId: string | null;
  offerName: string | null;
  offers: AppliedOffer[];
  /** The same for lines that a group offer priced together. */
  bundle: number;
}

export interface OfferResult {
  lines: OfferLineResult[];
  billDiscount: number;
  billOffers: AppliedOffer[];
  /** Each offer's total, in the order in which they first took something. */
  applied: AppliedOffer[];
  /**
   * Line and bill discounts together; manual discounts are not part of it.
   */
  total: number;
}

/** The bill while offers are being granted on it. */
interface Tally {
  lines: readonly OfferLineInput[];
  /**
   * Positions that offers may touch. Other lines stay in the arrays below, so that every index
   * still matches the bill.
   */
  eligible: number[];
  /**
   * Paise left on each line after the manual discount and the grants so far.
   */
  left: number[];
  grants: AppliedOffer[][];
  /**
   * For each line, the lowest position in its bundle; a line on its own holds its own index.
   */
  bundles: number[];
  applied: Map<string, AppliedOffer>;
}

const priorityOf = (offer: OfferTerms) => offer.priority ?? 0;
const byPriority = (a: OfferTerms, b: OfferTerms) => priorityOf(b) - priorityOf(a);
const totalOf = ({ discounts }: OfferEvaluation) => sumOf(discounts.values(), (amount) => amount);
const amountOf = ({ amount }: { amount: number }) => amount;

interface Bid {
  offer: OfferTerms;
  amount: number;
}

/** Priority first, then the larger amount; a tie stays with the holder. */
function outbids(offer: OfferTerms, amount: number, holder: Bid | undefined): boolean {
  return !holder || (priorityOf(offer) - priorityOf(holder.offer) || amount - holder.amount) > 0;
}

function book(tally: Tally, { id, name, kind }: OfferTerms, amount: number): AppliedOffer {
  // Setting a known id again keeps its place in the Map, which is what preserves the order of
  // first grants. The returned entry carries this grant alone, not the running total.
  tally.applied.set(id, { id, name, kind, amount: amount + (tally.applied.get(id)?.amount ?? 0) });
  return { id, name, kind, amount };
}

function grant(tally: Tally, offer: OfferTerms, line: number, wanted: number): void {
  const left = tally.left[line] ?? 0;
  const amount = Math.min(wanted, left);
  if (amount <= 0) return;
  tally.left[line] = left - amount;
  tally.grants[line]?.push(book(tally, offer, amount));
}

/** Grants what an offer gives. The pairs of a group offer are priced together from then on. */
function grantAll(tally: Tally, offer: OfferTerms, { discounts, used }: OfferEvaluation): void {
  discounts.forEach((amount, line) => grant(tally, offer, line, amount));
  if (!isGroupOffer(offer) || discounts.size === 0) return;
  const joined = used.map((line) => tally.bundles[line] ?? line);
  tally.bundles = tally.bundles.map((bundle) => (joined.includes(bundle) ? Math.min(...joined) : bundle));
}

function evaluate(tally: Tally, offer: OfferTerms, candidates = tally.eligible): OfferEvaluation {
  return evaluateOffer(offer, tally.lines, tally.left, candidates);
}

/** Each line goes to one of the offers that do not stack: its best per-pair offer, unless a group offer beats that. */
function grantCompeting(tally: Tally, offers: OfferTerms[]): void {
  const winners = new Map<number, Bid>();
  for (const offer of offers.filter((offer) => !isGroupOffer(offer))) {
    evaluate(tally, offer).discounts.forEach((amount, line) => {
      if (outbids(offer, amount, winners.get(line))) winners.set(line, { offer, amount });
    });
  }

  // These amounts assume that every eligible line is free and serve only to set the order.
  const groups = offers
    .filter(isGroupOffer)
    .map((offer) => ({ offer, amount: totalOf(evaluate(tally, offer)) }))
    .sort((a, b) => byPriority(a.offer, b.offer) || b.amount - a.amount);
  let free = tally.eligible;
  for (const { offer } of groups) {
    // Evaluated again on the free lines, since an earlier group offer may have taken some of those
    // counted above.
    const result = evaluate(tally, offer, free);
    const total = totalOf(result);
    if (total <= 0) continue;
    const rivals = result.used.map((line) => winners.get(line)).filter((bid) => bid !== undefined);
    // With no rivals Math.max gives -Infinity, so the lead is infinite and the offer goes through.
    const lead = priorityOf(offer) - Math.max(...rivals.map((rival) => priorityOf(rival.offer)));
    // At equal priority the group offer must at least match the sum of the bids it displaces; a
    // higher priority wins whatever the amounts.
    if (lead < 0 || (lead === 0 && total < sumOf(rivals, amountOf))) continue;
    const taken = new Set(result.used);
    free = free.filter((line) => !taken.has(line));
    // Bought lines lose their per-pair bid too, even though they get no discount here.
    for (const line of taken) winners.delete(line);
    grantAll(tally, offer, result);
  }

  winners.forEach(({ offer, amount }, line) => grant(tally, offer, line, amount));
}

function grantOnBill(tally: Tally, offers: OfferTerms[], billValue: number | null | undefined): AppliedOffer[] {
  let billLeft = billValue ?? sumOf(tally.left, (value) => value);
  const worth = (offer: OfferTerms): number => {
    const base =
      billValue ??
      tally.lines.reduce(
        (sum, line, index) =>
          !line.noOffer && offerScopeMatches(offer.scope, line) ? sum + (tally.left[index] ?? 0) : sum,
        0,
      );
    if (base < (offer.minBillValue ?? 0)) return 0;
    // An amount of 0 falls through to the percentage, and a maximum of 0 means none. The base
    // covers matching lines only, while billLeft covers the whole bill and shrinks with each
    // grant.
    return Math.min(offer.amount || applyBp(base, offer.valueBp ?? 0), offer.maxDiscount || base, base, billLeft);
  };

  let best: Bid | undefined;
  for (const offer of offers.filter(({ stackable }) => !stackable)) {
    const amount = worth(offer);
    if (amount > 0 && outbids(offer, amount, best)) best = { offer, amount };
  }

  const granted: AppliedOffer[] = [];
  const stacking = offers.filter(({ stackable }) => stackable).sort(byPriority);
  for (const offer of best ? [best.offer, ...stacking] : stacking) {
    // Recomputed because billLeft has dropped. The base has not, so 10 and 5 percent of 1000
    // rupees give 100 and 50, not 100 and 45.
    const amount = worth(offer);
    if (amount <= 0) continue;
    billLeft -= amount;
    granted.push(book(tally, offer, amount));
  }
  return granted;
}

function lineResult(offers: AppliedOffer[], bundle: number): OfferLineResult {
  // Stays undefined for a line without offers, which then reports null names and no discount; on a
  // tie the earlier offer stays.
  let largest = offers[0];
  for (const offer of offers) if (largest && offer.amount > largest.amount) largest = offer;
  return {
    discount: sumOf(offers, amountOf),
    offerId: largest?.id ?? null,
    offerName: largest?.name ?? null,
    offers,
    bundle,
  };
}

/** Competing offers first, then the stacking ones on what is left, then those on the bill value. */
export function applyOffers(
  lines: readonly OfferLineInput[],
  offers: readonly OfferTerms[],
  { date, time, couponOffer, billValue }: OfferContext,
): OfferResult {
  // The coupon's offer is taken out by id and added at the end, so it cannot run twice and loses
  // ties.
  const running = offers
    .filter((offer) => !offer.couponOnly && offer.id !== couponOffer?.id)
    .concat(couponOffer ?? [])
    .filter((offer) => isOfferRunning(offer, date, time));
  const onLines = running.filter((offer) => offer.kind !== 'BILL_VALUE');
  const onBill = running.filter((offer) => offer.kind === 'BILL_VALUE');
  // A manual discount above the line's value leaves 0, not a negative amount.
  const tally: Tally = {
    lines,
    eligible: lines.flatMap((line, index) => (!line.noOffer && line.qty > 0 && line.unitPrice > 0 ? index : [])),
    left: lines.map((line) => Math.max(0, line.qty * line.unitPrice - Math.max(0, line.manualDiscount ?? 0))),
    grants: lines.map(() => []),
    bundles: lines.map((_, index) => index),
    applied: new Map(),
  };

  grantCompeting(
    tally,
    onLines.filter(({ stackable }) => !stackable),
  );
  // The sort is stable, so equal priorities keep their list order, and each offer is evaluated
  // only after the one before it was granted.
  for (const offer of onLines.filter(({ stackable }) => stackable).sort(byPriority)) {
    grantAll(tally, offer, evaluate(tally, offer));
  }
  // Has to follow the line offers, because minimums and percentages are measured on what those
  // left.
  const billOffers = grantOnBill(tally, onBill, billValue);

  const applied = [...tally.applied.values()];
  return {
    lines: tally.grants.map((offers, index) => lineResult(offers, tally.bundles[index] ?? index)),
    billDiscount: sumOf(billOffers, amountOf),
    billOffers,
    applied,
    total: sumOf(applied, amountOf),
  };
}
