import { buying } from './papers/buying.ts';
import { counter } from './papers/counter.ts';
import { office } from './papers/office.ts';
import { production } from './papers/production.ts';
import { service } from './papers/service.ts';
import { stock } from './papers/stock.ts';
import { wholesale } from './papers/wholesale.ts';
import type { PaperShop } from './shop.ts';
import type { Paper } from './typist.ts';

/** What the typist has in hand, by where it is entered. */
export const PAPERS: Record<string, (shop: PaperShop) => Paper[]> = {
  buying,
  stock,
  counter,
  wholesale,
  production,
  service,
  office,
};
