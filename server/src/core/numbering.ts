import { financialYearOf } from '@mirvo/domain/dates.ts';
import { composeBillNumber } from '@mirvo/domain/numbering.ts';
import { collection } from './collection.ts';
import type { ShopContext } from './shopContext.ts';

export const counters = collection<{ id: string; last: number }>('counters');

/** Counts 1, 2, 3 under a name. An undone request gives its count back, so there are no gaps. */
export function takeCount(shop: ShopContext, name: string): number {
  return counters.put(shop, { id: name, last: (counters.find(shop, name)?.last ?? 0) + 1 }).last;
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
  series: string,
  { date = shop.today, prefix = '', lostSerial }: NumberTerms = {},
) {
  const fyCode = financialYearOf(date).code;
  const serial = lostSerial ?? takeCount(shop, `${series}/${fyCode}`);
  return { number: composeBillNumber({ prefix, series, fyCode, serial }), series, fyCode, serial };
}
