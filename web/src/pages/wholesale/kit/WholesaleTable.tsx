/*
 * Shows one list of columns either as a table or, on a narrow screen, as cards. The same column
 * definitions feed both: `cellOf` picks what a cell shows and `columnTotal` what stands under it.
 * Because a card has no foot, the totals get a card of their own after the list.
 */
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import type { WholesaleColumns, WholesaleTableColumn } from './columns.tsx';

export interface WholesaleTableProps<Row> {
  rows: readonly Row[];
  columns: WholesaleColumns<Row>;
  /**
   * Null leaves the row without a link.
   */
  rowLink?: (row: Row) => string | null;
  /** Marks the rows that need attention. */
  alert?: (row: Row) => boolean;
  empty?: ReactNode;
}

type Fact = [label: string, value: ReactNode];

/**
 * A column's `node` wins over its `text`. A missing column gives undefined, so a card copes with a
 * list that has no second column or no buttons.
 */
const cellOf = <Row,>(column: WholesaleTableColumn<Row> | undefined, row: Row) =>
  column?.node ? column.node(row) : column?.text(row);

/** One row is its own total. */
export const columnTotal = <Row,>(column: WholesaleTableColumn<Row>, rows: readonly Row[]) =>
  rows.length > 1 ? column.total?.(rows) : undefined;

/** A list whose rows become cards on a phone: the first column is the card's title, the second its figure. */
export function WholesaleTable<Row>({ rows, columns, rowLink, alert, empty }: WholesaleTableProps<Row>) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // The `false` entries must go before the columns are taken by position, or one of them could
  // become a card's title.
  const shown = columns.filter((column) => column !== false);
  // Order matters here: number, amount, party and a button column give the number as title, the
  // amount as figure and the party among the facts. Columns marked `wideOnly` stay in the table
  // alone.
  const [title, figure, ...others] = shown.filter((column) => !column.action && !column.wideOnly);
  // A card shows just the first button column; the table shows them all.
  const actions = shown.find((column) => column.action);
  // Empty for fewer than two rows, as `columnTotal` then gives undefined, and so the totals card
  // stays away.
  const totals = shown.map((column): Fact => [column.label, columnTotal(column, rows)]).filter(([, total]) => total);

  // A fact is left out when its `text` is empty, even if its `node` would show something.
  const card = (row: Row) => (
    <ListRow
      to={rowLink?.(row) ?? undefined}
      tone={alert?.(row) ? 'error' : undefined}
      title={
        <Box sx={{ display: 'flex', justifyContent: 'space-between', gap: 1.5 }}>
          <div>{cellOf(title, row)}</div>
          <Box sx={{ ...TABULAR, flexShrink: 0, fontWeight: 700 }}>{cellOf(figure, row)}</Box>
        </Box>
      }
      sub={
        <Facts
          facts={others.filter((column) => column.text(row)).map((column) => [column.label, cellOf(column, row)])}
        />
      }
      chips={cellOf(actions, row)}
    />
  );

  return (
    <>
      <DataTable<Row>
        rows={rows}
        empty={empty}
        rowLink={rowLink}
        rowTone={(row) => alert?.(row) && 'error'}
        narrowRow={card}
        columns={shown.map((column) => ({
          header: column.label,
          align: column.num || column.action ? 'right' : undefined,
          noWrap: column.num || column.noWrap,
          cell: (row) => cellOf(column, row),
          footer: columnTotal(column, rows),
        }))}
      />
      {narrow && totals.length > 0 && (
        <Card sx={{ mb: 2, bgcolor: THEME_COLOURS.tableHead }}>
          <ListRow title={t('common.total')} sub={<Facts facts={totals} />} />
        </Card>
      )}
    </>
  );
}

/**
 * Labels are the React keys, so two columns of one table must not share a label.
 */
function Facts({ facts }: { facts: Fact[] }) {
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(2, minmax(0, 1fr))', gap: '4px 12px', mt: 0.5 }}>
      {facts.map(([label, value]) => (
        <div key={label}>
          <Box sx={{ fontSize: 12 }}>{label}</Box>
          <Box sx={{ ...TABULAR, color: 'text.primary' }}>{value}</Box>
        </div>
      ))}
    </Box>
  );
}
