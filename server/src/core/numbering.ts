import { financialYearOf } from '@mirvo/domain/dates.ts';
import { composeBillNumber } from '@mirvo/domain/numbering.ts';
import { collection } from './collection.ts';
import type { Scope } from './database.ts';
import type { ShopContext } from './shopContext.ts';

export const counters = collection<{ id: string; last: number }>('counters');

/** Counts 1, 2, 3 under a name. An undone request gives its count back, so there are no gaps. */
function takeCount(shop: ShopContext, name: string): number {
  return counters.put(shop, { id: name, last: (counters.find(shop, name)?.last ?? 0) + 1 }).last;
}

const MOVES = 'move';
const CODES_LEFT_OUT = 10_000;

/**
 * How often a backup has brought the shop to another server. No backup knows the last numbers that the lost server gave.
 * So each move begins new series, and leaves out as many codes as a shop may have given since.
 */
export const movesOf = (shop: Scope) => counters.find(shop, MOVES)?.last ?? 0;

export const noteMove = (shop: ShopContext) => takeCount(shop, MOVES);

/** Counts what is stuck to goods: barcodes, article numbers, cartons. */
export const takeCode = (shop: ShopContext, name: string) => movesOf(shop) * CODES_LEFT_OUT + takeCount(shop, name);

/** CN, and CN2 after a move. A device's own series is renewed with the device. */
function currentSeries(shop: ShopContext, name: string): string {
  const moves = movesOf(shop);
  return moves === 0 || name === shop.device.seriesCode ? name : `${name}${moves + 1}`;
}

/** The serial that the next document of a series will get. Every series starts again on 1 April. */
export function nextSerial(shop: ShopContext, series: string, date = shop.today) {
  const fyCode = financialYearOf(date).code;
  return { series, fyCode, next: (counters.find(shop, `${series}/${fyCode}`)?.last ?? 0) + 1 };
}

interface NumberTerms {
  date?: string;
  prefix?: string;
  /** One that was counted before, and whose document the shop has lost. */
  lostSerial?: number | undefined;
}

/** Numbers a document: the series EXP gives EXP/26-27/0001. A bill's series is its device's. */
export function takeNumber(
  shop: ShopContext,
  name: string,
  { date = shop.today, prefix = '', lostSerial }: NumberTerms = {},
) {
  const series = lostSerial === undefined ? currentSeries(shop, name) : name;
  const fyCode = financialYearOf(date).code;
  const serial = lostSerial ?? takeCount(shop, `${series}/${fyCode}`);
  return { number: composeBillNumber({ prefix, series, fyCode, serial }), series, fyCode, serial };
}
