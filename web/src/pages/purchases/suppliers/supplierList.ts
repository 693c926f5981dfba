/*
 * Builds the rows of the supplier list by joining each account with its dues, then filters and
 * sorts them. It also holds the helpers for a supplier's brand names and for the colour of a
 * balance.
 */
import type { Supplier, SupplierDues } from '@mirvo/domain/api/suppliers.ts';
import type { MasterLookups } from '#platform/masters.ts';
import type { SupplierAccount } from '#topics/suppliers/api.ts';
import { isPartOf } from '#ui/names.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

export interface SupplierRow extends Supplier {
  /**
   * Null is kept in the row, but sorts as 0, above a balance below zero.
   */
  balance: number | null;
  overdue: number;
  overdueSince: string | null;
}

export interface SupplierFilter {
  search: string;
  overdueOnly: boolean;
}

/** The most pressing first: by overdue money, then by balance, then by name. */
export function supplierRows(
  entries: readonly SupplierAccount[],
  dues: readonly SupplierDues[],
  { search, overdueOnly }: SupplierFilter,
): SupplierRow[] {
  // A supplier with 500 overdue and a balance of 500 comes before one with nothing overdue and a
  // balance of 900.
  return entries
    .map(({ supplier, balance }) => {
      // A supplier without a dues row counts as 0 overdue, so overdueOnly drops it.
      const own = dues.find((row) => row.supplier.id === supplier.id);
      return {
        ...supplier,
        balance,
        overdue: own?.overdue ?? 0,
        overdueSince: own?.oldestDueDate ?? null,
      };
    })
    .filter((row) => (!overdueOnly || row.overdue > 0) && isPartOf(search, [row.name, row.phone, row.city]))
    .toSorted((a, b) => b.overdue - a.overdue || (b.balance ?? 0) - (a.balance ?? 0) || a.name.localeCompare(b.name));
}

/**
 * A brand id for which no name is found is left out, so no stray comma shows.
 */
export const brandNamesOf = ({ brandIds }: Supplier, { brandName }: MasterLookups): string =>
  brandIds.map(brandName).filter(Boolean).join(', ');

export function balanceColour(balance: number): string {
  if (balance === 0) return THEME_COLOURS.muted;
  return balance > 0 ? THEME_COLOURS.alert : THEME_COLOURS.success;
}
