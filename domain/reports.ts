export const REPORT_GROUPS = [
  'SALES',
  'BUYING',
  'STOCK',
  'CUSTOMERS',
  'AFTERSALES',
  'PURCHASES',
  'WHOLESALE',
  'PRODUCTION',
  'REPAIR',
  'MONEY',
  'GST',
] as const;
export type ReportGroup = (typeof REPORT_GROUPS)[number];

/** `money` is in paise, `bp` in basis points and `qty` in thousandths. */
const NUMERIC_COLUMN_TYPES = ['money', 'int', 'bp', 'number', 'qty'] as const;
export type ColumnType = (typeof NUMERIC_COLUMN_TYPES)[number] | 'date' | 'bool' | 'enum' | 'sizes' | 'text';

export const isNumericColumn = ({ type }: { type: string }) => NUMERIC_COLUMN_TYPES.some((numeric) => numeric === type);

export const numberOrZero = (value: unknown): number => Number(value) || 0;

function sizeClass(size: string): number {
  if (size === 'FREE') return 2;
  return /c$/i.test(size) ? 0 : 1;
}

/** Children's sizes, then the others by their number, then the free size. */
export function compareSizesChildFirst(a: string, b: string): number {
  return sizeClass(a) - sizeClass(b) || (parseFloat(a) || 0) - (parseFloat(b) || 0) || a.localeCompare(b);
}

const isNumbered = (size: string) => /^\d/.test(size);

/** What a record has for each size. As it lists whole numbers first, half and children's sizes are put in their place. */
export function sizeEntries<Value>(bySize: Readonly<Record<string, Value>>): [size: string, value: Value][] {
  return Object.entries(bySize).toSorted(([a], [b]) => {
    const numberedFirst = Number(isNumbered(b)) - Number(isNumbered(a));
    return numberedFirst || (isNumbered(a) ? compareSizesChildFirst(a, b) : 0);
  });
}
