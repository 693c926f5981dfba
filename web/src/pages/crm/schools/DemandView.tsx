/*
 * Shows what a school's bookings require against the stock: two overall figures, then one table
 * per shoe with a column for each size. All sums, shortfalls included, arrive ready in `demand`;
 * nothing is totalled here. Each table is built from `FigureRow`s, which take their cells as pairs
 * of value and style, so that one cell can stand out from its row.
 */
import type { SchoolDemand, SchoolShoeDemand } from '@mirvo/domain/api/schools.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Card from '@mui/material/Card';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import type { CSSProperties, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TONE_COLOURS } from '#ui/tones.ts';
import { schoolShoeText } from './schoolFields.tsx';

interface Props {
  demand: SchoolDemand;
  withClasses?: boolean;
  /** Stands between the figures and the tables. */
  children?: ReactNode;
}

/**
 * With no shoes, only the empty card is shown, and `children` are left out along with the figures.
 * The tables are keyed by article and colour together, since the same article may be booked in two
 * colours.
 */
export function DemandView({ demand: { booked, shortfall, shoes }, withClasses, children }: Props) {
  const t = useT();
  if (shoes.length === 0)
    return (
      <Card>
        <EmptyState title={t('crm.schools.noBookings')} />
      </Card>
    );
  return (
    <>
      <StatGrid>
        <StatCard label={t('crm.schools.booked')} value={formatCount(booked)} />
        <StatCard
          label={t('crm.schools.toBuy')}
          value={formatCount(shortfall)}
          tone={shortfall > 0 ? 'error' : 'success'}
        />
      </StatGrid>
      {children}
      {shoes.map((shoe) => (
        <SchoolShoeDemandTable key={`${shoe.articleId}/${shoe.colour}`} shoe={shoe} withClasses={withClasses} />
      ))}
    </>
  );
}

/**
 * The first column stays in place while the sizes scroll sideways. Sticky cells need a background
 * of their own, or the figures passing beneath would show through; that is why both the body's row
 * headings and the head cells are given one.
 */
const TABLE = {
  ...TABULAR,
  '& th, & td': { textAlign: 'center', whiteSpace: 'nowrap' },
  '& tr > :first-child': { position: 'sticky', left: 0, textAlign: 'left' },
  '& tbody th': { bgcolor: 'background.paper' },
  '& thead th': { bgcolor: THEME_COLOURS.tableHead },
};
/**
 * These are passed as inline `style`, not `sx`, so they must hold real CSS properties and values:
 * `backgroundColor` here, whereas `TABLE` above can use `bgcolor`.
 */
const BOLD = { fontWeight: 700 };
const RED = { color: THEME_COLOURS.alert };
const GREEN = { color: THEME_COLOURS.success };
const GREY = { color: THEME_COLOURS.muted };
const SHORT = { ...BOLD, ...RED, backgroundColor: TONE_COLOURS.error.bg };

/**
 * `withClasses` adds a small grey row for each class beneath the main figures; where a shoe has no
 * `byClass`, none appear.
 */
function SchoolShoeDemandTable({ shoe, withClasses }: { shoe: SchoolShoeDemand; withClasses?: boolean }) {
  const t = useT();
  const { sizes, shortfall } = shoe;
  const verdict = (
    <>
      {shoe.supplierName && <Hint>{shoe.supplierName}</Hint>}
      <ToneChip
        label={shortfall > 0 ? t('crm.schools.shortN', { count: shortfall }) : t('crm.schools.covered')}
        tone={shortfall > 0 ? 'error' : 'success'}
      />
    </>
  );
  // The container can take focus so that a wide table can be scrolled with the keyboard. Zeros are
  // shown differently by row: nothing booked or short is a dot, empty stock is a red 0 because it
  // matters, and a class without pairs in a size is left blank. A shortfall of 5 gets the red
  // background, while a size without one gets a grey dot.
  return (
    <SectionCard flush title={schoolShoeText(shoe)} actions={verdict}>
      <TableContainer tabIndex={0}>
        <Table size="small" sx={TABLE}>
          <TableHead>
            <TableRow>
              <TableCell>{t('common.size')}</TableCell>
              {sizes.map(({ size }) => (
                <TableCell key={size}>{sizeLabel(size)}</TableCell>
              ))}
              <TableCell>{t('common.total')}</TableCell>
            </TableRow>
          </TableHead>
          <TableBody>
            <FigureRow
              label={t('crm.schools.booked')}
              style={BOLD}
              cells={sizes.map(({ booked }) => [booked || '·'])}
              total={[shoe.booked]}
            />
            <FigureRow
              label={t('crm.schools.inStock')}
              cells={sizes.map(({ stock }) => [stock, stock > 0 ? GREEN : RED])}
              total={[shoe.stock]}
            />
            <FigureRow
              label={t('crm.schools.short')}
              style={RED}
              cells={sizes.map((size) => (size.shortfall > 0 ? [size.shortfall, SHORT] : ['·', GREY]))}
              total={[shortfall, shortfall > 0 ? SHORT : GREY]}
            />
            {withClasses &&
              shoe.byClass?.map((row) => (
                <FigureRow
                  key={row.className}
                  label={t('crm.schools.classN', { name: row.className })}
                  style={{ ...GREY, fontSize: 12 }}
                  cells={sizes.map(({ size }) => [row.sizes[size] || ''])}
                  total={[row.total]}
                />
              ))}
          </TableBody>
        </Table>
      </TableContainer>
    </SectionCard>
  );
}

/**
 * A value with an optional style of its own; leaving the style out means the cell follows its row.
 */
type Figure = readonly [value: number | string, style?: CSSProperties];

/**
 * Cells must come in the same order as the size columns in the head, as nothing but position ties
 * them together.
 */
function FigureRow({
  label,
  style,
  cells,
  total,
}: {
  label: string;
  style?: CSSProperties;
  cells: Figure[];
  total: Figure;
}) {
  // The total is appended to the cells and so follows the same style rule. A cell's own style
  // replaces the row's and is not merged with it: in a red row, a cell given only the grey style
  // is simply grey, and `SHORT` has to carry its own weight and colour. The position can serve as
  // key because columns are not reordered on their own.
  return (
    <TableRow>
      <TableCell component="th" scope="row" style={style}>
        {label}
      </TableCell>
      {[...cells, total].map(([value, own], place) => (
        <TableCell key={place} style={own ?? style}>
          {value}
        </TableCell>
      ))}
    </TableRow>
  );
}
