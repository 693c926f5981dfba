/*
 * Lists what was sold on a bill or an estimate, with the same lines drawn in two ways: as table
 * columns, and as one compact row for narrow screens. Both ways share the small helpers for the
 * article, the colour and size, and the discount, so they can't tell different stories about a
 * line. The caller adds its own text and marks to a line through two callbacks.
 */
import type { DocumentLine } from '@mirvo/domain/api/invoices.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { colourLabel, namedSize } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';

interface Props<Line> {
  lines: Line[];
  pairs: number;
  withGst: boolean;
  /** Follows the colour and size. */
  note: (line: Line) => string | null | undefined;
  /** Stands under the line. */
  marks?: (line: Line) => ReactNode;
}

/** The lines of a bill or an estimate. */
export function ItemsCard<Line extends DocumentLine>({ lines, pairs, withGst, note, marks }: Props<Line>) {
  const t = useT();
  const article = (line: Line) => joinParts(line.articleNo, line.name);
  // A line of size FREE hands over false in place of a size, so only the colour and the note are
  // left to join.
  const pair = (line: Line) =>
    joinParts(colourLabel(line.colour), line.size !== 'FREE' && namedSize(line.size), note(line));

  // Adds the line's own discount to its share of the bill's discount: 50 and 25 show as one figure
  // of 75. A sum of 0 gives an empty string, which leaves the table cell blank and, being falsy,
  // also keeps the labelled discount out of the narrow row.
  function discount(line: Line): string {
    const amount = line.lineDiscount + line.billDiscountShare;
    return amount === 0 ? '' : formatRupees(amount);
  }

  const item = (line: Line) => (
    <>
      <b>{article(line)}</b>
      <Hint>{pair(line)}</Hint>
      {marks?.(line)}
    </>
  );

  // Packs into one subtitle what the table spreads over columns, so a column added below has to be
  // added here as well.
  const narrowRow = (line: Line) => (
    <ListRow
      title={article(line)}
      sub={
        <>
          {pair(line)}
          <br />
          {joinParts(
            `${line.qty} × ${formatRupees(line.unitPrice)}`,
            discount(line) && `${t('billing.col.discount')} ${discount(line)}`,
            withGst && `${t('billing.col.gst')} ${formatPercent(line.gstRateBp)}`,
          )}
          {marks?.(line)}
        </>
      }
      right={formatRupees(line.total)}
    />
  );

  return (
    <SectionCard flush title={t('billing.invoices.items', { count: pairs })}>
      <DataTable
        bare
        rows={lines}
        narrowRow={narrowRow}
        columns={[
          { header: t('billing.col.item'), cell: item },
          { header: t('billing.col.qty'), count: (line) => line.qty },
          { header: t('common.mrp'), money: (line) => line.unitPrice },
          { header: t('billing.col.discount'), cell: discount, align: 'right', noWrap: true },
          withGst && { header: t('billing.col.gst'), cell: (line) => formatPercent(line.gstRateBp), align: 'right' },
          { header: t('common.amount'), money: (line) => line.total, bold: true },
        ]}
      />
    </SectionCard>
  );
}
