/*
 * Builds column definitions for tables of materials, with quantities formatted in the unit of
 * their row. The headers of the shortage and material columns are looked up when the functions are
 * called, through the plain `t` and not a hook.
 */
import { t } from '#platform/messages.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import type { Column } from '#ui/columns.ts';
import { Verdict } from '#ui/Verdict.tsx';

type Measured = { unit: string | undefined };

/** Quantities of material, each in its row's unit. */
export function qtyColumn<Row extends Measured>(
  header: string,
  milli: (row: Row) => number,
  bold = false,
): Column<Row> {
  return { header, bold, align: 'right', noWrap: true, cell: (row) => milliQtyText(milli(row), row.unit) };
}

export function shortColumn<Row extends Measured & { shortMilli: number }>(): Column<Row> {
  return {
    header: t('production.req.short'),
    align: 'right',
    noWrap: true,
    // A shortage of 0 or below shows a dash and no verdict.
    cell: ({ shortMilli, unit }) => (shortMilli > 0 ? <Verdict bad>{milliQtyText(shortMilli, unit)}</Verdict> : '—'),
  };
}

export const materialColumn = (): Column<{ name: string }> => ({
  header: t('production.material'),
  bold: true,
  cell: (row) => row.name,
});
