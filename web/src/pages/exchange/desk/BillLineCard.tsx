import type { ReturnableLine } from '@mirvo/domain/api/exchange.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import { type ReactNode, useEffect, useRef } from 'react';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { LineWarrantyChip } from './DeskChips.tsx';
import { PairHeading } from './PairCards.tsx';
import { PairStepper } from './PairStepper.tsx';
import type { ReturnChange, ReturnItem } from './pendingExchange.ts';
import { FILLED_BADGE, NUMBER_BADGE } from './StepStrip.tsx';

interface Props {
  line: ReturnableLine;
  position: number;
  /** Given while the line is chosen. */
  item: ReturnItem | undefined;
  onToggle: () => void;
  onChange: (change: ReturnChange) => void;
  children: ReactNode;
}

/** Long enough for the swap choices to have come and made the card taller. */
const SCROLL_DELAY_MS = 350;

export function BillLineCard({ line, position, item, onToggle, onChange, children }: Props) {
  const t = useT();
  const { qty, returnable, returnedQty, matched } = line;
  const chosen = item !== undefined;
  const card = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!chosen) return;
    const timer = setTimeout(
      () => card.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' }),
      SCROLL_DELAY_MS,
    );
    return () => clearTimeout(timer);
  }, [chosen]);

  const borderColor = chosen ? 'primary.main' : matched ? 'secondary.main' : 'divider';
  return (
    <Card ref={card} sx={{ border: 2, borderColor, scrollMargin: '72px 0 150px', opacity: returnable > 0 ? 1 : 0.6 }}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' }}>
        <CardActionArea
          aria-pressed={chosen}
          disabled={returnable <= 0}
          onClick={onToggle}
          sx={{ flex: '1 1 260px', display: 'flex', gap: 1.5, p: 1.5 }}
        >
          <Box sx={[NUMBER_BADGE, chosen && FILLED_BADGE]}>{chosen ? <CheckIcon fontSize="small" /> : position}</Box>
          <PairHeading
            pair={line}
            note={joinParts(
              t('exchange.ret.paid', { amount: formatRupees(line.paidPerPair) }),
              (qty > 1 || returnedQty > 0) && t('exchange.ret.left', { left: returnable, sold: qty }),
            )}
          >
            {returnable <= 0 && <ToneChip label={t('exchange.ret.allBack')} />}
            {returnable > 0 && matched && <ToneChip tone="accent" label={t('exchange.ret.scanned')} />}
            {line.bucket === 'SECONDS' && <ToneChip tone="warning" label={t('exchange.condition.SECONDS')} />}
            <LineWarrantyChip warranty={line.warranty} />
          </PairHeading>
        </CardActionArea>
        {item && returnable > 1 && (
          <Box sx={{ px: 1.5 }}>
            <PairStepper value={item.qty} max={item.max} onChange={(count) => onChange({ qty: count })} />
          </Box>
        )}
      </Box>
      {chosen && <Box sx={{ p: 1.5, pt: 0.5 }}>{children}</Box>}
    </Card>
  );
}
