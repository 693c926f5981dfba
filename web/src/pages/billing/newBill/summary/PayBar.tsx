/*
 * Shows the pairs and the total of the bill beside the buttons to hold it and to pay. Each of the
 * three parts subscribes for itself to what it needs of the pricing store, so the bar around them
 * needs no subscription of its own. The buttons only decide whether they can be pressed; holding,
 * paying and saving belong to the caller.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import PauseIcon from '@mui/icons-material/PauseCircleOutlined';
import { styled } from '@mui/material/styles';
import { useStore } from 'zustand';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { APP_THEME, FOCUS_RING, TABULAR, THEME_COLOURS, WIDE_SCRIPT } from '#ui/theme.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';
import type { Turns } from '../state/turns.ts';

const { white, border, muted, brown, brownDark } = THEME_COLOURS;
const { action } = APP_THEME.palette;

/** A card at the foot of the right column; on a phone, a bar under the thumb, above the tabs. */
const Bar = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: 8,
  padding: '10px 16px',
  backgroundColor: white,
  '& .total': { flexGrow: 1, lineHeight: 1.2, color: muted, fontSize: 13 },
  '& output': { display: 'block', ...TABULAR, color: APP_THEME.palette.text.primary, fontSize: 26, fontWeight: 800 },
  '& .pay': {
    minWidth: 116,
    minHeight: 52,
    padding: '5px 15px',
    // Seen in high contrast.
    border: '1px solid transparent',
    borderRadius: APP_THEME.shape.borderRadius,
    backgroundColor: brown,
    color: white,
    font: 'inherit',
    fontSize: 17,
    fontWeight: 600,
    lineHeight: 1.3,
    cursor: 'pointer',
    [`&${WIDE_SCRIPT}`]: { paddingInline: 14, fontSize: 15, overflowWrap: 'anywhere' },
    '&:hover, &:active': { backgroundColor: brownDark },
    '&:focus-visible': FOCUS_RING,
    '&:disabled': { backgroundColor: action.disabledBackground, color: action.disabled, cursor: 'default' },
  },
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

/**
 * The bar hands all of these to each part, which picks its own. The flag saving blocks only
 * payment, online matters only for holding, and estimate changes no more than the label of the pay
 * button.
 */
interface Props {
  unfinished: Turns['unfinished'];
  pricing: PricingStore;
  estimate: boolean;
  online: boolean;
  saving: boolean;
  onHold: () => void;
  onPay: () => void;
}

export function PayBar(props: Props) {
  return (
    <Bar>
      <Total {...props} />
      <HoldButton {...props} />
      <PayButton {...props} />
    </Bar>
  );
}

/**
 * An output element is a live region, so a screen reader can announce a new total without the
 * focus moving there. Its label says what the bare amount is.
 */
function Total({ pricing }: Props) {
  const t = useT();
  const { pairs, total } = useSummary(pricing, (bill) => bill.totals);
  return (
    <div className="total">
      {t('footwear.pairs', { count: pairs })}
      <output aria-label={t('common.total')}>{formatRupees(total)}</output>
    </div>
  );
}

function HoldButton({ pricing, online, onHold }: Props) {
  const t = useT();
  // Holding needs both a connection and at least one line. Offline the result is false however
  // many lines there are.
  const canHold = useSummary(pricing, (bill) => online && bill.lines.length > 0);
  return <IconAction label={t('billing.hold.button')} icon={PauseIcon} disabled={!canHold} onClick={onHold} />;
}

/**
 * It can be pressed with lines on the bill, or before them while work is still under way that may
 * bring the first. No lines and one unfinished job leave it enabled; no lines and no job disable
 * it. An error in the summary or a save in progress disables it in either case, and the latter
 * keeps a second press from paying again.
 */
function PayButton({ unfinished, pricing, estimate, saving, onPay }: Props) {
  const t = useT();
  const hasLines = useSummary(pricing, (bill) => bill.lines.length > 0);
  // The payment waits for the first pair, as it does for the others.
  const isAwaited = useStore(unfinished, (jobs) => !hasLines && jobs > 0);
  // Reduced to a boolean, so that one error replacing another doesn't draw the button again.
  const isRefused = useStore(pricing.summary, ({ error }) => Boolean(error));
  return (
    <button className="pay" disabled={!(hasLines || isAwaited) || isRefused || saving} onClick={onPay}>
      {t(estimate ? 'billing.estimate.save' : 'billing.pay.button')}
    </button>
  );
}
