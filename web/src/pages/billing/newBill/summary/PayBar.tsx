import { formatRupees } from '@mirvo/domain/money.ts';
import PauseIcon from '@mui/icons-material/PauseCircleOutlined';
import Button from '@mui/material/Button';
import { styled } from '@mui/material/styles';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const { white, border, muted } = THEME_COLOURS;

/** A card at the foot of the right column; on a phone, a bar under the thumb, above the tabs. */
const Bar = styled('div')(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: 8,
  padding: '10px 16px',
  backgroundColor: white,
  '& .total': { flexGrow: 1, lineHeight: 1.2, color: muted, fontSize: 13 },
  '& output': { display: 'block', ...TABULAR, color: theme.palette.text.primary, fontSize: 26, fontWeight: 800 },
  // It goes off and on again with every scan, and a fade would keep a slow counter painting.
  '& .pay': { minWidth: 116, minHeight: 52, fontSize: 17, transition: 'none' },
  [theme.breakpoints.down('md')]: {
    position: 'fixed',
    inset: 'auto 0 var(--mirvo-tabbar, 0px)',
    zIndex: theme.zIndex.appBar - 1,
    borderTop: `1px solid ${border}`,
    boxShadow: '0 -4px 16px rgba(43, 29, 20, 0.08)',
  },
  [theme.breakpoints.up('md')]: {
    paddingBlock: 14,
    border: `1px solid ${border}`,
    borderRadius: theme.shape.borderRadius,
  },
  [theme.breakpoints.up('lg')]: { '& output': { fontSize: 30 } },
}));

interface Props {
  pairs: number;
  total: number;
  estimate: boolean;
  canHold: boolean;
  canPay: boolean;
  onHold: () => void;
  onPay: () => void;
}

export function PayBar({ pairs, total, estimate, canHold, canPay, onHold, onPay }: Props) {
  const t = useT();
  return (
    <Bar>
      <div className="total">
        {t('footwear.pairs', { count: pairs })}
        <output aria-label={t('common.total')}>{formatRupees(total)}</output>
      </div>
      <IconAction label={t('billing.hold.button')} icon={PauseIcon} disabled={!canHold} onClick={onHold} />
      <Button className="pay" variant="contained" disabled={!canPay} onClick={onPay}>
        {t(estimate ? 'billing.estimate.save' : 'billing.pay.button')}
      </Button>
    </Bar>
  );
}
