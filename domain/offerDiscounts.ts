/*
 * Works out what a single offer would take off each bill line, without changing the bill itself.
 * The rule for the offer's kind gives raw amounts, and these then pass through one capping step
 * that holds them to the value left on each line and to the offer's maximum. Kinds that price
 * pairs together first spread the lines into single pairs sorted by price, so dear and cheap pairs
 * can meet across lines. The caller passes in the value left, so the same offer can be evaluated
 * again after others have taken their share.
 */
import { applyBp, BP_SCALE, splitProportionally, sumOf } from './gst.ts';
import { offerScopeMatches, type OfferLineInput, type OfferScope, type OfferTerms } from './offerTerms.ts';

/** What one offer would give. Lines are named by their position on the bill. */
export interface OfferEvaluation {
  /** In the order in which the lines first got something, which decides who takes a cap's odd paisa. */
  discounts: Map<number, number>;
  /**
   * Positions the offer relies on, including bought lines that get no discount themselves, so that
   * a caller can reserve them too.
   */
  used: number[];
}

interface PricedUnit {
  line: number;
  price: number;
}

type Lines = readonly OfferLineInput[];
type Numbers = readonly number[];

const nothing = (): OfferEvaluation => ({ discounts: new Map(), used: [] });

function add(discounts: Map<number, number>, line: number, amount: number): void {
  discounts.set(line, (discounts.get(line) ?? 0) + amount);
}

function linesOf(...groups: PricedUnit[][]): number[] {
  const used = new Set<number>();
  for (const units of groups) for (const unit of units) used.add(unit.line);
  return [...used];
}

function inScope(scope: OfferScope | null | undefined, lines: Lines, positions: Numbers): number[] {
  return positions.filter((position) => {
    const line = lines[position];
    return line !== undefined && offerScopeMatches(scope, line);
  });
}

/** One entry per pair, dearest first. */
export function pricedUnits(lines: Lines, left: Numbers, positions: Numbers): PricedUnit[] {
  const qtyOf = (line: number) => lines[line]?.qty ?? 0;
  // Rounding down keeps the pairs of a line from adding up to more than is left: 1000 paise over 3
  // pairs gives 333 each. Equal prices fall back to bill order.
  const perLine = positions
    .filter((line) => qtyOf(line) > 0)
    .map((line) => ({ line, price: Math.floor((left[line] ?? 0) / qtyOf(line)) }))
    .sort((a, b) => b.price - a.price || a.line - b.line);
  const units: PricedUnit[] = [];
  // Pushes the same object once per pair, so a later slice can split one line between bought and
  // got.
  for (const unit of perLine) for (let pair = qtyOf(unit.line); pair > 0; pair--) units.push(unit);
  return units;
}

export function capOfferDiscounts(
  offer: OfferTerms,
  discounts: ReadonlyMap<number, number>,
  left: Numbers,
  used: number[],
): OfferEvaluation {
  const positions = [...discounts.keys()];
  // Raw amounts can be below 0, when a line already costs less than a fixed price, or above the
  // line's value, when the amount off is large.
  const clamped = positions.map((line) => Math.max(0, Math.min(discounts.get(line) ?? 0, left[line] ?? 0)));
  const cap = offer.maxDiscount;
  // A cap of 0 or null means no cap. With a cap of 10,000, amounts of 20,000 and 10,000 become
  // 6667 and 3333.
  const amounts = cap && sumOf(clamped, (amount) => amount) > cap ? splitProportionally(cap, clamped) : clamped;
  const capped = new Map<number, number>();
  positions.forEach((line, index) => {
    const amount = amounts[index] ?? 0;
    if (amount > 0) capped.set(line, amount);
  });
  return { discounts: capped, used };
}

/** The dearest pairs are the bought ones and the cheapest the got ones. */
function buyAndGet(units: PricedUnit[], buy: number, get: number, percentBp: number): OfferEvaluation {
  const groups = Math.floor(units.length / (buy + get));
  // Must come before the slice below: with no complete group, slice(-0) would return every pair
  // instead of none.
  if (groups === 0) return nothing();
  const got = units.slice(-groups * get);
  const discounts = new Map<number, number>();
  // Adds rather than sets, because several got pairs may belong to one line.
  for (const unit of got) add(discounts, unit.line, applyBp(unit.price, percentBp));
  return { discounts, used: linesOf(units.slice(0, groups * buy), got) };
}

/** Pairs the dearest main item with the dearest add-on, and so on down. */
function combo(offer: OfferTerms, lines: Lines, left: Numbers, candidates: Numbers, scoped: Numbers): OfferEvaluation {
  const addOnLines = new Set(inScope(offer.comboScope, lines, candidates));
  // A line in both scopes must take one side only: footwear becomes a main item, anything else an
  // add-on. This lets both scopes be ALL.
  const mainLines = scoped.filter((line) => !addOnLines.has(line) || lines[line]?.kind === 'FOOTWEAR');
  for (const line of mainLines) addOnLines.delete(line);
  const mains = pricedUnits(lines, left, mainLines);
  const addOns = pricedUnits(lines, left, [...addOnLines]).slice(0, mains.length);
  const discounts = new Map<number, number>();
  addOns.forEach((addOn, index) => {
    const main = mains[index];
    if (main && offer.amount && offer.amount > 0) {
      // Shoes at 1000 rupees and socks at 200 for a combo price of 1000 save 20,000 paise, split
      // by price into 16,667 and 3333.
      const saving = main.price + addOn.price - offer.amount;
      const [offMain = 0, offAddOn = 0] = splitProportionally(saving, [main.price, addOn.price]);
      add(discounts, main.line, offMain);
      add(discounts, addOn.line, offAddOn);
    } else {
      add(discounts, addOn.line, applyBp(addOn.price, offer.valueBp ?? 0));
    }
  });
  return { discounts, used: linesOf(mains.slice(0, addOns.length), addOns) };
}

function uncapped(offer: OfferTerms, lines: Lines, left: Numbers, candidates: Numbers): OfferEvaluation {
  const scoped = inScope(offer.scope, lines, candidates);
  // A missing or zero minimum counts as 1, so an empty scope also stops here.
  if (sumOf(scoped, (line) => lines[line]?.qty ?? 0) < Math.max(1, offer.minQty ?? 1)) return nothing();
  const perLine = (discount: (valueLeft: number, qty: number) => number): OfferEvaluation => {
    const discounts = new Map<number, number>();
    for (const line of scoped) discounts.set(line, discount(left[line] ?? 0, lines[line]?.qty ?? 0));
    return { discounts, used: scoped };
  };
  const amount = offer.amount ?? 0;
  switch (offer.kind) {
    case 'PERCENT_OFF':
      return perLine((valueLeft) => applyBp(valueLeft, offer.valueBp ?? 0));
    case 'AMOUNT_OFF':
      return perLine((_, qty) => amount * qty);
    case 'FIXED_PRICE':
      return perLine((valueLeft, qty) => valueLeft - amount * qty);
    case 'BUY_X_GET_Y': {
      const [buy, get] = [Math.max(1, offer.buyQty ?? 1), Math.max(1, offer.getQty ?? 1)];
      // Without a percentage the got pairs are free, whereas SECOND_PAIR_PERCENT without one gives
      // nothing.
      return buyAndGet(pricedUnits(lines, left, scoped), buy, get, offer.valueBp ?? BP_SCALE);
    }
    case 'SECOND_PAIR_PERCENT':
      return buyAndGet(pricedUnits(lines, left, scoped), 1, 1, offer.valueBp ?? 0);
    case 'COMBO':
      return combo(offer, lines, left, candidates, scoped);
    default:
      return nothing();
  }
}

/** What the offer alone would give on the candidate lines, given the value left on each line. */
export function evaluateOffer(offer: OfferTerms, lines: Lines, left: Numbers, candidates: Numbers): OfferEvaluation {
  const { discounts, used } = uncapped(offer, lines, left, candidates);
  return capOfferDiscounts(offer, discounts, left, used);
}
