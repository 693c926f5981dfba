import { stockLevel } from '@mirvo/domain/footwear.ts';
import { styled } from '@mui/material/styles';
import { useLanguage } from '#platform/messages.ts';
import { TABULAR } from '#ui/theme.ts';
import { sizeLabel } from './labels.ts';
import { MARK_COLOUR, STOCK_TONES } from './stockTones.ts';

interface Props {
  sizes: readonly string[];
  /** Pairs by size. A size without an entry is not part of the run. */
  stock: Readonly<Record<string, number | undefined>>;
  lowAt?: number;
  mark?: readonly string[];
  showQty?: boolean;
}

// A stock list draws hundreds of these boxes, so they share one rule rather than each working out its own.
const Strip = styled('div')(({ theme }) => ({
  ...TABULAR,
  display: 'flex',
  gap: 2,
  overflowX: 'auto',
  scrollbarWidth: 'thin',
  '& > div': {
    flexShrink: 0,
    minWidth: 24,
    padding: '2px 3px',
    borderRadius: 5,
    border: `1px dashed ${theme.palette.divider}`,
    color: theme.palette.text.disabled,
    textAlign: 'center',
    whiteSpace: 'nowrap',
    fontSize: 11,
    fontWeight: 700,
    lineHeight: 1.35,
  },
  '& small': { display: 'block', fontSize: 10, fontWeight: 400 },
}));

const MARKED = { borderColor: MARK_COLOUR, boxShadow: `inset 0 0 0 1px ${MARK_COLOUR}` };

export function SizeRunStrip({ sizes, stock, lowAt, mark, showQty }: Props) {
  useLanguage();
  return (
    <Strip>
      {sizes.map((size) => {
        const qty = stock[size];
        const inRun = qty !== undefined && {
          ...STOCK_TONES[stockLevel(qty, lowAt)],
          borderStyle: 'solid',
          borderColor: 'transparent',
        };
        return (
          <div key={size} aria-disabled={!inRun || undefined} style={{ ...inRun, ...(mark?.includes(size) && MARKED) }}>
            {sizeLabel(size)}
            {showQty && <small>{qty ?? '–'}</small>}
          </div>
        );
      })}
    </Strip>
  );
}
