/*
 * Draws one pair as a card at the exchange desk: a pair returned without a bill, or a pair the
 * customer takes. The cards hold no state. They show what they are handed and report edits through
 * callbacks, as a partial change or a new quantity, so the caller must pass the updated pair back
 * before the screen moves. Both share one heading, which stacks the article, its colour and size,
 * an optional note and the chips.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { colourAndSizeText } from '../texts.ts';
import { PairStepper } from './PairStepper.tsx';
import { hasValidPrice, type DeskPair, type ReturnChange, type ReturnItem, type TakenPair } from './pendingExchange.ts';

/** The children are its chips. */
export function PairHeading({ pair, note, children }: { pair: DeskPair; note?: string; children?: ReactNode }) {
  // The chip row hides itself when no child renders, so its top margin leaves no gap. The minWidth
  // of 0 lets the heading shrink inside its flex row, and a long name then wraps instead of
  // pushing the buttons out.
  return (
    <Box sx={{ flex: '1 1 160px', minWidth: 0, overflowWrap: 'anywhere' }}>
      <Typography sx={{ fontWeight: 700 }}>{joinParts(pair.articleNo, pair.name)}</Typography>
      <Typography variant="body2">{colourAndSizeText(pair)}</Typography>
      {note && <Hint>{note}</Hint>}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5, mt: 0.5, '&:empty': { display: 'none' } }}>
        {children}
      </Box>
    </Box>
  );
}

interface ReturnProps {
  item: ReturnItem;
  onChange: (change: ReturnChange) => void;
  onRemove: () => void;
  children: ReactNode;
}

export function NoBillReturnCard({ item, onChange, onRemove, children }: ReturnProps) {
  const t = useT();
  // An empty price counts as 0 for this test only; whether it is acceptable is left to
  // hasValidPrice, which alone turns the field red. With mrp at 999, a price of 1200 switches the
  // helper text to the over-MRP message, while 999 itself keeps the plain MRP text.
  const isOverMrp = (item.price ?? 0) > item.mrp;
  return (
    <Card sx={{ display: 'grid', gap: 1.5, p: 1.5, border: 2, borderColor: 'primary.main' }}>
      <Box sx={{ display: 'flex', alignItems: 'flex-start' }}>
        <PairHeading pair={item} />
        <IconAction label={t('exchange.remove')} icon={DeleteOutlinedIcon} onClick={onRemove} />
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'flex-start', justifyContent: 'space-between', gap: 2 }}>
        <RupeeField
          label={t('exchange.ret.price')}
          value={item.price}
          onChange={(price) => onChange({ price })}
          error={!hasValidPrice(item)}
          helperText={t(isOverMrp ? 'exchange.ret.overMrp' : 'exchange.ret.mrpIs', { mrp: formatRupees(item.mrp, 0) })}
          sx={{ maxWidth: 220 }}
        />
        <PairStepper value={item.qty} max={item.max} onChange={(qty) => onChange({ qty })} />
      </Box>
      {children}
    </Card>
  );
}

interface TakenProps {
  pair: TakenPair;
  /** Of its line on the new bill, while the preview is current. */
  total: number | undefined;
  /** The pairs in stock, when they are too few. */
  available: number | undefined;
  onQty: (qty: number) => void;
  onRemove: () => void;
}

export function TakenPairCard({ pair, total, available, onQty, onRemove }: TakenProps) {
  const t = useT();
  const each = t('exchange.take.each', { amount: formatRupees(pair.mrp) });
  // The line total is shown only when it tells more than the price of one pair. One pair at 999
  // with a total of 999 adds nothing, but two pairs do, and so does one pair whose total is 899.
  // An undefined total makes this false, and the note is then just the unit price.
  const isTotalNews = total !== undefined && (pair.qty > 1 || total !== pair.mrp);
  return (
    <Card sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end', gap: 1, p: 1.5 }}>
      <PairHeading pair={pair} note={joinParts(each, isTotalNews && formatRupees(total))}>
        {available !== undefined && <ToneChip tone="error" label={t('exchange.take.short', { count: available })} />}
      </PairHeading>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
        <PairStepper value={pair.qty} max={pair.stock} onChange={onQty} />
        <IconAction label={t('exchange.remove')} icon={DeleteOutlinedIcon} onClick={onRemove} />
      </Box>
    </Card>
  );
}
