import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Link from '@mui/material/Link';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableFooter from '@mui/material/TableFooter';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import { Fragment, memo, type Key, type MouseEvent, type ReactNode } from 'react';
import { Link as RouterLink, useNavigate } from 'react-router';
import { useLanguage, useT } from '#platform/messages.ts';
import { type Columns, toContentColumn } from './columns.ts';
import { EmptyState } from './EmptyState.tsx';
import { useIsNarrowScreen } from './screen.ts';
import { ShowMore } from './ShowMore.tsx';
import { useShownPart } from './shownPart.ts';
import { TABULAR } from './theme.ts';
import { TONE_COLOURS } from './tones.ts';

interface Props<Row> {
  /** The table's name for a screen reader. */
  label?: string;
  rows: readonly Row[];
  columns: Columns<NoInfer<Row>>;
  /** Needed when rows hold fields and can move or be removed; otherwise a row's place is its key. */
  rowKey?: (row: Row) => Key;
  /** The path that a row opens. The first cell becomes its link. */
  rowLink?: (row: Row) => string | null | undefined;
  onRowClick?: (row: Row) => unknown;
  /** A click anywhere in the row does what the tick box in it does. */
  onRowToggle?: (row: Row) => unknown;
  /** `muted` greys a cancelled or retired row; the others tint it. */
  rowTone?: (row: Row) => 'muted' | 'error' | 'warning' | 'success' | false | undefined;
  /**
   * All that a row shows besides its record. A long table then draws only the changed rows again, so whatever its cells
   * call must come from `useStable`.
   */
  rowState?: (row: Row) => string | number | boolean;
  /** What a phone shows in place of each table row, as a rule a `ListRow`. */
  narrowRow?: (row: Row) => ReactNode;
  /** Shown without rows: a title, or an `EmptyState` of the screen's own. */
  empty?: ReactNode;
  /** Without a card of its own, for use inside a `SectionCard` or a dialog. */
  bare?: boolean;
  /** Sets the columns closer, for a table with very many. */
  dense?: boolean;
  /** The table scrolls under its head beyond this height. */
  maxHeight?: number | string;
}

const ROWS_AT_A_TIME = 200;

const TABLE = { ...TABULAR, '& > :last-child > tr:last-child > td': { borderBottom: 0 } };
const DENSE = { '& tr > :not(:first-of-type)': { pl: 0.5 } };
const ROOMY = {
  // A figure ends at its cell's right edge, and would read as one with the text that starts beside it.
  '& .MuiTableCell-alignRight + :not(.MuiTableCell-alignRight, .MuiTableCell-alignCenter)': { pl: { lg: 3 } },
};

/** False for a click on a control inside the row, or in a menu or dialog that one of them opened. */
function isRowClick({ target, currentTarget }: MouseEvent<HTMLElement>): boolean {
  return (
    target instanceof Element &&
    currentTarget.contains(target) &&
    !target.closest('a, button, input, label, [role="button"], .MuiInputBase-root')
  );
}

export function DataTable<Row>({ bare, empty, narrowRow, ...table }: Props<Row>) {
  const narrow = useIsNarrowScreen();
  const { rowKey } = table;
  const part = useShownPart(table.rows.length, ROWS_AT_A_TIME);
  const rows = table.rows.slice(0, part.shown);
  let content: ReactNode;
  if (rows.length === 0)
    content = empty === undefined || typeof empty === 'string' ? <EmptyState title={empty} /> : empty;
  else if (narrow && narrowRow)
    content = rows.map((row, index) => <Fragment key={rowKey?.(row) ?? index}>{narrowRow(row)}</Fragment>);
  else content = <ColumnTable {...table} shownRows={rows} narrow={narrow} />;
  const list = (
    <>
      {content}
      <ShowMore part={part} />
    </>
  );
  return bare ? <Box sx={{ minWidth: 0 }}>{list}</Box> : <Card sx={{ mb: 2 }}>{list}</Card>;
}

interface KeptRowProps {
  row: unknown;
  index: number;
  /** Undefined where the table doesn't tell, and every row is drawn each time. */
  state: string | number | boolean | undefined;
  /** What all rows follow. */
  look: string;
  draw: () => ReactNode;
}

const KeptRow = memo(
  ({ draw }: KeptRowProps) => draw(),
  (old, now) =>
    now.state !== undefined &&
    now.state === old.state &&
    now.row === old.row &&
    now.index === old.index &&
    now.look === old.look,
);

function ColumnTable<Row>({
  label,
  rows,
  shownRows,
  columns,
  rowKey,
  rowLink,
  onRowClick,
  onRowToggle,
  rowTone,
  rowState,
  dense,
  maxHeight,
  narrow,
}: Props<Row> & { shownRows: readonly Row[]; narrow: boolean }) {
  const t = useT();
  const navigate = useNavigate();
  const look = `${useLanguage()} ${narrow}`;
  const shown = columns.flatMap((column) =>
    column && !(narrow && column.wideOnly) ? [toContentColumn(column, rows)] : [],
  );
  const hasFooter = shown.some((column) => column.footer != null);

  function renderRow(row: Row, index: number) {
    const link = rowLink?.(row);
    const open = link ? () => navigate(link) : onRowClick && (() => onRowClick(row));
    const press = open ?? (onRowToggle && (() => onRowToggle(row)));
    const tone = rowTone?.(row);
    return (
      <TableRow
        hover={Boolean(press)}
        onClick={press && ((event: MouseEvent<HTMLElement>) => isRowClick(event) && press())}
        sx={{
          cursor: press && 'pointer',
          bgcolor: tone && tone !== 'muted' ? `${TONE_COLOURS[tone].bg}80` : undefined,
          '& > td': tone === 'muted' ? { color: 'text.secondary' } : undefined,
        }}
      >
        {shown.map((column, place) => {
          const content = column.cell(row, index);
          return (
            <TableCell
              key={place}
              align={column.align}
              style={{
                fontWeight: column.bold ? 700 : undefined,
                whiteSpace: column.noWrap ? 'nowrap' : undefined,
                // Figures of equal width widen the hyphen too, which pulls a name like "Lace-up" apart.
                fontVariantNumeric: column.align || column.noWrap ? undefined : 'normal',
              }}
            >
              {place === 0 && open ? (
                <RowOpener link={link} onOpen={open}>
                  {content}
                </RowOpener>
              ) : (
                content
              )}
            </TableCell>
          );
        })}
      </TableRow>
    );
  }

  return (
    // The container takes the focus so that a table wider than the screen can be scrolled by keyboard.
    <TableContainer tabIndex={0} sx={{ maxHeight, outlineOffset: -2 }}>
      <Table size="small" aria-label={label} stickyHeader={maxHeight !== undefined} sx={[TABLE, dense ? DENSE : ROOMY]}>
        <TableHead>
          <TableRow>
            {shown.map((column, place) => (
              <TableCell
                key={place}
                component={column.header ? 'th' : 'td'}
                align={column.align}
                style={{ width: column.width }}
              >
                {column.header}
              </TableCell>
            ))}
          </TableRow>
        </TableHead>
        <TableBody>
          {shownRows.map((row, index) => (
            <KeptRow
              key={rowKey?.(row) ?? index}
              row={row}
              index={index}
              state={rowState?.(row)}
              look={look}
              draw={() => renderRow(row, index)}
            />
          ))}
        </TableBody>
        {hasFooter && (
          <TableFooter>
            <TableRow>
              {shown.map((column, place) => (
                <TableCell key={place} align={column.align} style={{ whiteSpace: 'nowrap' }}>
                  {column.footer ?? (place === 0 && t('common.total'))}
                </TableCell>
              ))}
            </TableRow>
          </TableFooter>
        )}
      </Table>
    </TableContainer>
  );
}

const OPENER = { font: 'inherit', fontWeight: 600, textAlign: 'inherit', verticalAlign: 'baseline' };

/** The keyboard's and the screen reader's way into a row that the mouse opens anywhere. */
function RowOpener({ link, onOpen, children }: { link?: string | null; onOpen: () => unknown; children: ReactNode }) {
  return link ? (
    <Link component={RouterLink} to={link} underline="hover" sx={OPENER}>
      {children}
    </Link>
  ) : (
    <Link component="button" type="button" onClick={onOpen} underline="hover" sx={OPENER}>
      {children}
    </Link>
  );
}
