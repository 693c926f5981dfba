import type { Invoice } from '@mirvo/domain/api/invoices.ts';
import type { Told } from './witness.ts';

interface Evidence {
  told: Told[];
  /** Bills that no counter screen had told of, as the list of offline bills showed them in the end. */
  toldByList: string[];
  /** The rows of the refused bills that the owner removed. */
  removed: string[];
  booked: Pick<Invoice, 'number' | 'total' | 'pairs' | 'paid'>[];
}

const contents = ({ total, pairs, paid }: Pick<Invoice, 'total' | 'pairs' | 'paid'>) =>
  `${pairs} pairs, ${total} by ${JSON.stringify(Object.entries(paid).toSorted(([a], [b]) => a.localeCompare(b)))}`;

/** Holds what the screens said against the books. Answers every contradiction. */
export function judge({ told, toldByList, removed, booked }: Evidence): string[] {
  const findings: string[] = [];
  const salesOf = new Map<string, Set<number>>();
  const numbersOf = new Map<number, Set<string>>();
  for (const one of told) {
    const { number, sale } = one;
    salesOf.set(number, (salesOf.get(number) ?? new Set()).add(sale));
    numbersOf.set(sale, (numbersOf.get(sale) ?? new Set()).add(number));
    const bills = booked.filter((bill) => bill.number === number);
    const refused = removed.some((row) => row.includes(number));
    if (bills.length !== 1 && !refused) findings.push(`${number} was told of and booked ${bills.length} times`);
    for (const bill of bills) {
      if (contents(bill) !== contents(one)) findings.push(`${number}: told ${contents(one)}; booked ${contents(bill)}`);
    }
  }
  for (const [number, sales] of salesOf)
    if (sales.size > 1) findings.push(`${number} was told to ${sales.size} customers`);
  for (const [sale, numbers] of numbersOf)
    if (numbers.size > 1) findings.push(`sale ${sale} was billed as ${[...numbers].join(' and ')}`);
  for (const { number } of booked)
    if (!salesOf.has(number) && !toldByList.includes(number)) findings.push(`${number} was booked and never told of`);
  return findings;
}
