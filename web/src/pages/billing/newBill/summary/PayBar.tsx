import { formatRupees } from '@mirvo/domain/money.ts';
import PauseIcon from '@mui/icons-material/PauseCircleOutlined';
import Button from '@mui/material/Button';
import { styled } from '@mui/material/styles';
import { useStore } from 'zustand';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { APP_THEME, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import type { Turns } from '../state/useTurns.ts';

const { white, border, muted } = THEME_COLOURS;

/** A card at the foot of the right column; on a phone, a bar under the thumb, above the tabs. */
const Bar = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: 8,
  padding: '10px 16px',
  backgroundColor: white,
  '& .total': { flexGrow: 1, lineHeight: 1.2, color: muted, fontSize: 13 },
  '& output': { display: 'block', ...TABULAR, color: APP_THEME.palette.text.primary, fontSize: 26, fontWeight: 800 },
  // It goes off and on again with every scan, and a fade would keep a slow counter painting.
  '& .pay': { minWidth: 116, minHeight: 52, fontSize: 17, transition: 'none' },
  [APP_THEME.breakpoints.down('md')]: {
    position: 'fixed',
    inset: 'auto 0 var(--mirvo-tabbar, 0px)',
    zIndex: APP_THEME.zIndex.appBar - 1,
    borderTop: `1px solid ${border}`,
    boxShadow: '0 -4px 16px rgba(43, 29, 20, 0.08)',
  },
  [APP_THEME.breakpoints.up('md')]: {
    paddingBlock: 14,
    border: `1px solid ${border}`,
    borderRadius: APP_THEME.shape.borderRadius,
  },
  [APP_THEME.breakpoints.up('lg')]: { '& output': { fontSize: 30 } },
});

interface Props {
  pairs: number;
  total: number;
  estimate: boolean;
  canHold: boolean;
  priced: boolean;
  unfinished: Turns['unfinished'];
  onHold: () => void;
  onPay: () => void;
}

export function PayBar({ pairs, total, estimate, canHold, priced, unfinished, onHold, onPay }: Props) {
  const t = useT();
  return (
    <Bar>
      <div className="total">
        {t('footwear.pairs', { count: pairs })}
        <output aria-label={t('common.total')}>{formatRupees(total)}</output>
      </div>
      <IconAction label={t('billing.hold.button')} icon={PauseIcon} disabled={!canHold} onClick={onHold} />
      <PayButton estimate={estimate} priced={priced} unfinished={unfinished} onPay={onPay} />
    </Bar>
  );
}

function PayButton({
  estimate,
  priced,
  unfinished,
  onPay,
}: Pick<Props, 'estimate' | 'priced' | 'unfinished' | 'onPay'>) {
  const t = useT();
  const canPay = useStore(unfinished, (jobs) => priced && jobs === 0);
  return (
    <Button className="pay" variant="contained" disabled={!canPay} onClick={onPay}>
      {t(estimate ? 'billing.estimate.save' : 'billing.pay.button')}
    </Button>
  );
}
