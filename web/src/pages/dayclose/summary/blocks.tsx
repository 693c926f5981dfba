/*
 * Supplies the small building blocks shared by the summary cards: a framed table, headings,
 * remarks and rows for definition lists. Empty input yields false instead of markup, so a card can
 * place a table or row without checking first.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import type { Columns } from '#ui/columns.ts';
import { DataTable } from '#ui/DataTable.tsx';
import type { DefinitionRow } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';

interface TableProps<Row> {
  rows: readonly Row[];
  /**
   * NoInfer makes the rows alone decide the row type, so a column reading a field that the rows
   * lack is a type error.
   */
  columns: Columns<NoInfer<Row>>;
  rowLink?: (row: Row) => string;
  narrowRow?: (row: Row) => ReactNode;
  /** For columns of words, which may take several lines. */
  wraps?: boolean;
}

const WRAPPED = { overflowWrap: 'break-word', '& th, & td': { px: 1, verticalAlign: 'top' } };
/** Five columns of money stand in half a page. */
const IN_ONE_LINE = { whiteSpace: 'nowrap', '& th, & td': { px: 0.75 } };

/** A small table inside a card of the summary. Without rows it is nothing. */
export function DayCloseTable<Row>({ wraps, ...table }: TableProps<Row>) {
  // The comparison yields false for an empty array, which React does not draw; a bare length would
  // print 0.
  return (
    table.rows.length > 0 && (
      <Box
        sx={{
          border: 1,
          borderColor: 'divider',
          borderRadius: 0.8,
          overflow: 'hidden',
          ...(wraps ? WRAPPED : IN_ONE_LINE),
          'dl + &': { mt: 2 },
        }}
      >
        <DataTable bare {...table} />
      </Box>
    )
  );
}

/**
 * The top margin applies only when something precedes the caption, so the first one in a card sits
 * flush.
 */
export function Caption({ children }: { children: ReactNode }) {
  return (
    <Typography variant="subtitle2" component="h3" sx={{ mb: 1, '* + &': { mt: 2 } }}>
      {children}
    </Typography>
  );
}

export function Remark({ children }: { children: ReactNode }) {
  return <Hint sx={{ '&:not(:last-child)': { mb: 1 } }}>{children}</Hint>;
}

/**
 * Without a look the amount is plain text. Passing one, even with a single property, renders it
 * through MoneyText.
 */
export function moneyRow(
  label: string,
  value: number,
  look?: { color?: string; bold?: boolean; size?: number },
): DefinitionRow {
  return [label, look ? <MoneyText value={value} {...look} /> : formatRupees(value)];
}

/**
 * Boolean turns 0 into false, the value for a row to be left out. Negative amounts still get a
 * row.
 */
export const rowUnlessZero: typeof moneyRow = (label, value, look) => Boolean(value) && moneyRow(label, value, look);
