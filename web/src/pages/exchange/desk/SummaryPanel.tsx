/*
 * Shows what the exchange comes to and lets staff confirm it. The chosen pairs come from the
 * pending exchange and the money from the server's preview, so the two can be out of step for a
 * while; the figures are then marked as outdated. Without a preview there is at most a hint or an
 * error with a retry. With one, the figures and outcome come first, then the questions still open,
 * the notices and notes, and last the confirm button if the caller wants it here.
 */
import type { ExchangePreview } from '@mirvo/domain/api/exchange.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { TONE_COLOURS } from '#ui/tones.ts';
import { TotalButton } from '#ui/TotalButton.tsx';
import { AmountRow } from '../AmountRow.tsx';
import { ExchangeErrorAlert } from '../ExchangeErrorAlert.tsx';
import type { DeskPair, PendingExchange } from './pendingExchange.ts';
import { exchangeOutcome, type Outcome } from './settlement.ts';
import { CustomerChoice, PayChoices, SurplusChoices } from './SettlementChoices.tsx';
import type { Exchange } from './useExchange.ts';

/**
 * The bar is taken out of the flow, so the content does not jump when a fetch starts or ends. Its
 * parent must be positioned, as the Card in SummaryPanel is, or the bar would attach to some outer
 * element.
 */
export function PreviewProgress({ exchange }: { exchange: Exchange }) {
  return (
    exchange.previewing.isFetching && (
      <LinearProgress aria-hidden sx={{ position: 'absolute', inset: '0 0 auto', height: 2 }} />
    )
  );
}

/** Figures that belong to what was chosen before, until the server has answered for what is chosen now. */
export function PreviewFigures({ exchange: { isPending }, children }: { exchange: Exchange; children: ReactNode }) {
  return (
    <Stack spacing={1.5} useFlexGap>
      <Outdated when={isPending}>{children}</Outdated>
    </Stack>
  );
}

export function NothingChosen({ pending }: { pending: PendingExchange }) {
  const t = useT();
  return <Hint>{t(pending.bill ? 'exchange.sum.empty' : 'exchange.sum.emptyNoBill')}</Hint>;
}

/**
 * With the page's heading, it just fits into the window. A low one has room for how money is paid back once that has
 * scrolled away, as it has when a pair was chosen.
 */
const OWN_SCROLLING = {
  maxHeight: 'max(100vh - 180px, min(480px, 100vh - 84px))',
  overflowY: 'auto',
  scrollbarWidth: 'thin',
  // What Tab reaches stays clear of the button at the foot.
  scrollPaddingBottom: 80,
};
/**
 * Keeps the confirm button in view while the rest scrolls beneath it. The Card's padding of 2 is
 * 16px at the default spacing, and the negative bottom and margin cancel it, so the bar reaches
 * the card's edge with nothing showing below. The doubled && makes these margins outrank the one
 * that Stack puts on its children.
 */
const AT_FOOT = {
  position: 'sticky',
  bottom: -16,
  zIndex: 1,
  display: 'grid',
  pt: 1.5,
  pb: 2,
  '&&': { mt: 0, mb: -2 },
  bgcolor: 'background.paper',
};

/**
 * Asking for the button also gives the card its own scrolling, since the button sticks to the foot
 * of that area. Two errors are kept apart: one from fetching the preview, shown with a retry while
 * the returns are valid, and one from posting, shown near the button. The F9 in the button is only
 * a label, hidden from screen readers; no key is listened for here.
 */
export function SummaryPanel({ exchange, withConfirm }: { exchange: Exchange; withConfirm?: boolean }) {
  const t = useT();
  // The hint depends on returnsValid and the figures on preview, each tested by itself, so one
  // does not rule out the other.
  const { pending, preview, previewing, posting, returnsValid } = exchange;
  const confirmText = t(pending.taken.length > 0 ? 'exchange.confirm' : 'exchange.confirmReturn');
  return (
    <Card
      component="section"
      aria-label={t('exchange.step.pay')}
      sx={{ position: 'relative', p: 2, minHeight: 72, ...(withConfirm && OWN_SCROLLING) }}
    >
      <PreviewProgress exchange={exchange} />
      <Stack spacing={1.5}>
        {returnsValid ? (
          <ExchangeErrorAlert error={previewing.error} onRetry={previewing.refetch} />
        ) : (
          <NothingChosen pending={pending} />
        )}
        {preview && (
          <>
            <PreviewFigures exchange={exchange}>
              <Figures pending={pending} preview={preview} />
              {exchange.shortages.map((short) => (
                <Alert key={short.variantId} severity="error">
                  {t('exchange.take.shortLine', { pair: describePair(short), count: short.available })}
                </Alert>
              ))}
              <OutcomeBox {...exchangeOutcome(preview.settlement)} />
            </PreviewFigures>
            <PayChoices exchange={exchange} settlement={preview.settlement} />
            <SurplusChoices exchange={exchange} settlement={preview.settlement} />
            <CustomerChoice exchange={exchange} settlement={preview.settlement} />
            <ApprovalNotice {...preview} />
            {exchange.mayNotBill && <Alert severity="warning">{t('exchange.take.noBilling')}</Alert>}
            <TextInput label={t('exchange.sum.notes')} maxLength={300} {...exchange.choices.field('notes')} />
            <ExchangeErrorAlert error={posting.error} />
            {withConfirm && (
              <Box sx={AT_FOOT}>
                <TotalButton
                  size="large"
                  pending={exchange.isPending}
                  disabled={!exchange.canCommit}
                  onClick={() => exchange.commitExchange()}
                >
                  {posting.busy ? t('exchange.saving') : confirmText}
                  <Box component="small" aria-hidden sx={{ ml: 1, fontWeight: 400 }}>
                    F9
                  </Box>
                </TotalButton>
              </Box>
            )}
          </>
        )}
      </Stack>
    </Card>
  );
}

/**
 * A quantity of 1 is left unsaid; 3 pairs add × 3 after the description.
 */
const countedPair = (pair: DeskPair & { qty: number }) => describePair(pair) + (pair.qty > 1 ? ` × ${pair.qty}` : '');

/**
 * The amounts, the count of returned pairs and the GST are the preview's, but the listed pairs and
 * the count of taken ones are from pending. That count adds up quantities, not entries: one entry
 * of 1 pair and one of 3 give 4.
 */
function Figures({ pending: { items, taken }, preview }: { pending: PendingExchange; preview: ExchangePreview }) {
  const t = useT();
  const { settlement, credit, taxMode } = preview;
  // The credit can fall into more than one slab, so each slab's rate is listed, separated by
  // commas. The text is used only where GST applies and some is given back.
  const rate = credit.slabs.map((slab) => formatPercent(slab.rateBp)).join(', ');
  return (
    <div>
      <AmountRow bold label={t('exchange.sum.back', { count: credit.pairs })} amount={settlement.credit} />
      {items.map((item) => (
        <Hint key={item.key}>{joinParts(countedPair(item), t(`exchange.reason.${item.reason}`))}</Hint>
      ))}
      {taxMode === 'GST' && credit.gst > 0 && (
        <Typography variant="caption" color="textSecondary">
          {t('exchange.sum.gstBack', { gst: formatRupees(credit.gst), rate })}
        </Typography>
      )}
      {taken.length > 0 && (
        <AmountRow
          bold
          label={t('exchange.sum.take', { count: sumOf(taken, (pair) => pair.qty) })}
          amount={settlement.newTotal}
        />
      )}
      {taken.map((pair) => (
        <Hint key={pair.key}>{countedPair(pair)}</Hint>
      ))}
      {settlement.udhaarAdjusted > 0 && (
        <AmountRow label={t('exchange.sum.udhaar')} amount={settlement.udhaarAdjusted} />
      )}
    </div>
  );
}

/**
 * OutcomeBox looks up the tone by kind with no fallback, so a new kind needs an entry here. It
 * also needs two messages, built like exchange.out.pay and exchange.out.paySub.
 */
const OUTCOME_TONES = { pay: 'accent', even: 'success', refund: 'warning', credit: 'warning' } as const;

/**
 * The status role lets screen readers announce a new outcome without moving the focus. An even
 * outcome shows no amount, as there is nothing to pay or give back.
 */
function OutcomeBox({ kind, amount }: Outcome) {
  const t = useT();
  const { bg, fg } = TONE_COLOURS[OUTCOME_TONES[kind]];
  return (
    <Box role="status" sx={{ p: 1.5, borderRadius: 1, bgcolor: bg, color: fg }}>
      <Box
        sx={{
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'baseline',
          justifyContent: 'space-between',
          columnGap: 2,
        }}
      >
        <Typography sx={{ fontWeight: 700 }}>{t(`exchange.out.${kind}`)}</Typography>
        {kind !== 'even' && <MoneyText value={amount} bold size={26} />}
      </Box>
      <Typography variant="body2">{t(`exchange.out.${kind}Sub`)}</Typography>
    </Box>
  );
}

function ApprovalNotice({ approvals, noBill }: ExchangePreview) {
  const t = useT();
  // An approval for the exchange window names the window; each other kind is put down to this
  // single cause. With a bill, EXCHANGE_WINDOW and one other kind therefore read as window and
  // refund; without a bill, the second reads as noBill. An empty list of approvals draws nothing.
  const cause = noBill ? 'noBill' : 'refund';
  const causes = approvals.map(({ kind }) => t(`exchange.approval.${kind === 'EXCHANGE_WINDOW' ? 'window' : cause}`));
  return (
    causes.length > 0 && (
      <Alert severity="info">
        {t('exchange.approval.note')} {joinParts(...causes)}
      </Alert>
    )
  );
}
