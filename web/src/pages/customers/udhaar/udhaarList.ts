/*
 * Sorts udhaar rows into due-date buckets, then filters and orders them for the list.
 */
import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { isPartOf } from '#ui/names.ts';

export type UdhaarBucket = 'OVERDUE' | 'WEEK' | 'LATER' | 'NODUE';

export interface UdhaarView {
  search: string;
  bucket: UdhaarBucket | '';
  sort: 'amount' | 'due';
}

/**
 * Days compare as strings, so both must be in the same year-first form. Due today or in 7 days is
 * WEEK, in 8 LATER.
 */
export function udhaarBucket(dueDate: string | null | undefined, today: string): UdhaarBucket {
  if (!dueDate) return 'NODUE';
  if (dueDate < today) return 'OVERDUE';
  return daysBetween(today, dueDate) <= 7 ? 'WEEK' : 'LATER';
}

const ORDERS: Record<UdhaarView['sort'], (a: UdhaarRow, b: UdhaarRow) => number> = {
  amount: (a, b) => b.balance - a.balance,
  // '9999' puts rows without a due date last.
  due: (a, b) => (a.dueDate ?? '9999').localeCompare(b.dueDate ?? '9999'),
};

/**
 * An empty bucket lets all rows on to the search.
 */
export function shownUdhaarRows(
  rows: readonly UdhaarRow[],
  { search, bucket, sort }: UdhaarView,
  today: string,
): UdhaarRow[] {
  return rows
    .filter(({ dueDate }) => !bucket || udhaarBucket(dueDate, today) === bucket)
    .filter(({ customer: { name, phone, altPhone } }) => isPartOf(search, [name, phone, altPhone]))
    .toSorted(ORDERS[sort]);
}
