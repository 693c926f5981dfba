import type { SearchHit } from '@mirvo/domain/api/search.ts';
import { phoneNumberIn } from '@mirvo/domain/identifiers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import { comparable } from '@mirvo/domain/text.ts';
import type { Right } from './rights.ts';
import type { ShopContext } from './shopContext.ts';

interface SearchSource {
  type: string;
  right: Right;
  line?: BusinessLine;
  /** At most `limit` hits for the text, the best first. */
  find(shop: ShopContext, text: string, limit: number): Omit<SearchHit, 'type'>[];
}

export const searchSources: SearchSource[] = [];

/** Called in a module's routes.ts, makes its records part of the global search. */
export function searchSource(source: SearchSource): void {
  searchSources.push(source);
}

/** EXACT when the text is the whole of one of the record's numbers or names. */
export function matchOf(text: string, ...keys: (string | null | undefined)[]): SearchHit['match'] {
  const forms = [comparable(text), phoneNumberIn(text)];
  return keys.some((key) => key && forms.includes(comparable(key))) ? 'EXACT' : 'PARTIAL';
}

interface SaleDocument {
  id: string;
  number: string;
  status: string;
  customerName: string | null;
  total: number;
}

/** How a bill or a credit note shows among the results. */
export function documentHit(text: string, { id, number, status, customerName, total }: SaleDocument) {
  const subtitle = [customerName, formatRupees(total)].filter(Boolean).join(' · ');
  return { id, title: number, subtitle, status, match: matchOf(text, number) };
}
