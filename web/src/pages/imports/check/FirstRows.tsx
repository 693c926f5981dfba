/*
 * Shows the first rows of the preview in a table whose columns depend on the kind of import.
 * FirstRows picks the column set and hides prices by rights and shop settings, and RowsTable puts
 * the file's row number in front and limits the length. The column sets are functions called while
 * rendering, not constants, because their headers are translated when they are built.
 */
import type {
  ArticlePreviewRow,
  CustomerPreviewRow,
  ImportJob,
  SupplierPreviewRow,
} from '@mirvo/domain/api/imports.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { t, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import type { Column, Columns } from '#ui/columns.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { importFieldLabel } from '../mapping.ts';

/**
 * The table opens with FIRST_ROWS and one click raises it to MOST_ROWS. With 80 rows, 10 are
 * shown, then 50, and the button goes.
 */
const FIRST_ROWS = 10;
const MOST_ROWS = 50;

/**
 * One key gives both the header and the cell. The type parameter ties it to rows whose field of
 * that name holds text, null or nothing, so a numeric field does not compile here.
 */
function textColumn<Key extends string>(key: Key): Column<{ [Name in Key]?: string | null }> {
  return { header: importFieldLabel(key), cell: (row) => row[key] };
}

/**
 * Lists are joined, while text, null and undefined pass through unchanged. An empty list becomes
 * an empty string, so the sizes column falls back to its text for all sizes.
 */
const listText = (list: string[] | string | null | undefined) => (Array.isArray(list) ? list.join(', ') : list);

/** Blank where there is nothing, so that the amounts stand out. */
function moneyColumn<Row>(
  header: string,
  amountOf: (row: Row) => number | null | undefined,
  color?: string,
): Column<Row> {
  return {
    header,
    align: 'right',
    // Boolean turns 0, null and undefined into false, for which React draws nothing. Without it an
    // amount of 0 would be printed as a bare 0.
    cell: (row) => Boolean(amountOf(row)) && <MoneyText value={amountOf(row)} color={color} />,
  };
}

/**
 * A price column that is not to be shown becomes false in the list, which the Columns type admits
 * in place of a column.
 */
const articleColumns = (showsWsp: boolean, showsCost: boolean): Columns<ArticlePreviewRow> => [
  { header: t('imports.fields.articleNo'), cell: (row) => row.articleNo || t('imports.preview.autoNo'), noWrap: true },
  textColumn('name'),
  textColumn('brand'),
  textColumn('category'),
  { header: t('imports.fields.colours'), cell: (row) => listText(row.colours) },
  { header: t('imports.fields.sizes'), cell: (row) => listText(row.sizes) || t('imports.preview.allSizes') },
  moneyColumn(t('imports.fields.mrp'), (row) => row.mrp),
  showsWsp && moneyColumn(t('imports.fields.wsp'), (row) => row.wsp),
  showsCost && moneyColumn(t('imports.fields.cost'), (row) => row.cost),
  { header: t('imports.preview.pairs'), count: (row) => row.pairs ?? 0 },
  {
    header: t('common.status'),
    cell: ({ existing }) => (
      <ToneChip
        tone={existing ? 'info' : 'success'}
        label={t(existing ? 'imports.preview.addsStock' : 'imports.preview.newArticle')}
      />
    ),
  },
];

const customerColumns = (): Columns<CustomerPreviewRow> => [
  textColumn('name'),
  textColumn('phone'),
  textColumn('city'),
  {
    header: t('imports.fields.kind'),
    // Whatever is not WHOLESALE reads as retail, a missing kind included.
    cell: ({ kind }) => t(`imports.custKind.${kind === 'WHOLESALE' ? kind : 'RETAIL'}`),
  },
  textColumn('gstin'),
  moneyColumn(t('imports.fields.udhaar'), (row) => row.udhaar, THEME_COLOURS.alert),
  moneyColumn(t('imports.fields.advance'), (row) => row.advance),
];

/**
 * One signed amount fills two columns. A payable of 500 shows 500 as payable and leaves the
 * advance blank; -200 gives 0, so blank, as payable and 200 as advance paid.
 */
const supplierColumns = (): Columns<SupplierPreviewRow> => [
  textColumn('name'),
  textColumn('phone'),
  textColumn('city'),
  textColumn('gstin'),
  moneyColumn(t('imports.totals.payable'), (row) => Math.max(0, row.payable), THEME_COLOURS.alert),
  moneyColumn(t('imports.totals.advancePaid'), (row) => Math.max(0, -row.payable)),
];

export function FirstRows({ job }: { job: ImportJob }) {
  const showsCost = useCurrentStaffRights().special('seeCost');
  // Hidden when wholesale is explicitly false. While the shop's lines are not known the comparison
  // still holds, and the column is shown.
  const showsWsp = useCurrentShopLines()?.wholesale !== false;
  // Checking the kind also narrows the type of job.preview, so the rows fit the columns given with
  // them. The last return serves suppliers, the kind that is left.
  if (job.kind === 'ARTICLES') return <RowsTable rows={job.preview} columns={articleColumns(showsWsp, showsCost)} />;
  if (job.kind === 'CUSTOMERS') return <RowsTable rows={job.preview} columns={customerColumns()} />;
  return <RowsTable rows={job.preview} columns={supplierColumns()} />;
}

/**
 * The constraint on Row guarantees the row number for the leading column, whichever kind is shown.
 */
function RowsTable<Row extends { row: number }>({ rows, columns }: { rows: Row[]; columns: Columns<Row> }) {
  const [limit, setLimit] = useState(FIRST_ROWS);
  const title = useT()('imports.preview.firstRows');
  return (
    <SectionCard flush title={title}>
      <DataTable
        bare
        label={title}
        rows={rows.slice(0, limit)}
        columns={[{ header: t('imports.preview.row'), cell: ({ row }) => row, align: 'right', width: 64 }, ...columns]}
      />
      {limit === FIRST_ROWS && rows.length > limit && (
        <Button onClick={() => setLimit(MOST_ROWS)} sx={{ m: 1 }}>
          {t('common.showMore')}
        </Button>
      )}
    </SectionCard>
  );
}
