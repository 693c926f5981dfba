/*
 * Lays out the goods of a purchase document as a card with one block per article and colour.
 * `ArticleGroupsCard` walks the groups, puts a header on each and leaves the body to its caller.
 * The header takes what stands at its right as a ready node; `GroupValue` makes one that stays
 * empty for a viewer without the right to see cost. `SizeRowsTable` makes a grid of pairs, with
 * sizes across and one line per count. Nothing here holds state, so the figures follow the props.
 */
import type { ArticleColourGroup } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { type SizeQty, sumSizeQty } from '@mirvo/domain/purchasing.ts';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useCanSeeCost } from '../purchasing.ts';

export function ArticleGroupHeader({ group, right }: { group: ArticleColourGroup; right?: ReactNode }) {
  const { colourHex } = useLookupMasters();
  return (
    <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 2, mb: 1 }}>
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography sx={{ fontWeight: 700 }}>{joinParts(group.articleNo, group.name)}</Typography>
        <Hint>
          <ColourDot hex={colourHex(group.colour)} /> {joinParts(colourLabel(group.colour), group.brand)}
        </Hint>
      </Box>
      <Box sx={{ textAlign: 'right' }}>{right}</Box>
    </Box>
  );
}

/** A group's value over its rate, or over `noRate` when it has none. Nothing without a value or the right to see it. */
export function GroupValue({ value, rate, noRate }: { value?: number | null; rate?: number | null; noRate?: string }) {
  const t = useT();
  // Both hooks run before the early return, since React needs them in the same order on every
  // render.
  const seeCost = useCanSeeCost();
  if (!seeCost || value == null) return null;
  // A rate of 0 is still printed as a rate; only null or undefined gives way to `noRate`. A value
  // of 0 is shown too.
  return (
    <TwoLines
      main={<MoneyText value={value} bold />}
      sub={rate == null ? noRate : `${formatRupees(rate)} ${t('purchases.perPair')}`}
    />
  );
}

/**
 * One line of the grid. The label is also its React key, so no two rows of a table may share one.
 */
interface SizeRow {
  label: string;
  qty: SizeQty | null | undefined;
  tone?: keyof typeof ROW_COLOURS;
}

/**
 * The keys are the tones that `SizeRow` accepts, so a tone added here is allowed there at once.
 */
const ROW_COLOURS = { alert: THEME_COLOURS.alert, good: THEME_COLOURS.success };

const TABLE = {
  ...TABULAR,
  borderCollapse: 'collapse',
  fontSize: { xs: 13, sm: 14 },
  '& :is(th, td)': {
    border: 1,
    borderColor: 'divider',
    px: { xs: 0.5, sm: 1 },
    py: 0.5,
    minWidth: { xs: 28, sm: 34 },
    textAlign: 'center',
  },
  '& thead th': { bgcolor: THEME_COLOURS.tableHead, color: 'text.secondary' },
  '& tr > :first-child': { textAlign: 'left', fontWeight: 500 },
  '& td': { fontWeight: 700 },
};

/** Pairs by size. The rows after the first show only when they hold pairs. */
export function SizeRowsTable({ sizes, rows }: { sizes: readonly string[]; rows: readonly SizeRow[] }) {
  const t = useT();
  // The first row stays even at zero: three rows with sums 12, 0 and 3 come out as the first and
  // the third. A size with 0 or no entry shows a dot. The total is summed from `qty` without
  // looking at `sizes`, so `sizes` has to cover each size that holds pairs for a row to add up.
  // The box takes focus so that the keyboard can scroll it sideways.
  return (
    <Box tabIndex={0} sx={{ overflowX: 'auto' }}>
      <Box component="table" sx={TABLE}>
        <thead>
          <tr>
            <th scope="col">{t('common.size')}</th>
            {sizes.map((size) => (
              <th key={size} scope="col">
                {sizeLabel(size)}
              </th>
            ))}
            <th scope="col">{t('common.total')}</th>
          </tr>
        </thead>
        <tbody>
          {rows
            .map((row) => ({ ...row, qty: row.qty ?? {} }))
            .filter((row, index) => index === 0 || sumSizeQty(row.qty) > 0)
            .map(({ label, qty, tone }) => (
              <tr key={label} style={{ color: tone && ROW_COLOURS[tone] }}>
                <th scope="row">{label}</th>
                {sizes.map((size) => (
                  <td key={size}>{qty[size] || '·'}</td>
                ))}
                <td>{sumSizeQty(qty)}</td>
              </tr>
            ))}
        </tbody>
      </Box>
    </Box>
  );
}

interface GroupsProps<Group> {
  title: string;
  /** Stands beside the title, as a rule the pairs. */
  summary?: string;
  groups: readonly Group[];
  /**
   * Goes to the right of the group's header, which stays empty there when this is left out.
   */
  value?: (group: Group) => ReactNode;
  children: (group: Group, index: number) => ReactNode;
}

/** The goods of a document, by article and colour. */
export function ArticleGroupsCard<Group extends ArticleColourGroup>({
  title,
  summary,
  groups,
  value,
  children,
}: GroupsProps<Group>) {
  // Blocks are keyed by place. When a group is taken out of the middle, the state of its body
  // passes to the one that follows, so a body should draw what it shows from `group`.
  return (
    <SectionCard title={title} actions={summary && <Hint>{summary}</Hint>}>
      <Stack spacing={2} divider={<Divider />}>
        {groups.map((group, index) => (
          <div key={index}>
            <ArticleGroupHeader group={group} right={value?.(group)} />
            {children(group, index)}
          </div>
        ))}
      </Stack>
    </SectionCard>
  );
}
