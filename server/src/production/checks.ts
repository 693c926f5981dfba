/*
 * Checks shared by the production code, which throw a refusal or let the caller go on.
 */
import type { PairCell } from '@mirvo/domain/production.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';

export function postingDate(shop: ShopContext, date = shop.today): string {
  // Today itself is allowed, and a missing date becomes today.
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  return date;
}

/** Only those who may see rates and costs may name one. */
export function namedMoney<T>(shop: ShopContext, value: T): T {
  // Null and undefined pass without the right, so callers can fall back to a usual figure with ??.
  // A 0 counts as named.
  if (value != null) requireRight(shop, 'seeCost');
  return value;
}

export function requireDistinctCells(cells: readonly Omit<PairCell, 'qty'>[]): void {
  // The line break keeps colour and size apart, so that "a1" with "0" differs from "a" with "10".
  if (new Set(cells.map(({ colour, size }) => `${colour}\n${size}`)).size < cells.length)
    throw refusal('CELL_REPEATED');
}

export function requireStage(stages: readonly { code: string }[], stage: string): void {
  if (!stages.some(({ code }) => code === stage)) throw refusal('STAGE_INVALID');
}
