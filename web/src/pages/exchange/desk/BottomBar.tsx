import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { ActionBar } from '#ui/ActionBar.tsx';
import { TotalButton } from '#ui/TotalButton.tsx';
import { ExchangeErrorAlert } from '../ExchangeErrorAlert.tsx';
import { exchangeOutcome, type Outcome } from './settlement.ts';
import type { DeskStep } from './StepStrip.tsx';
import { NothingChosen, PreviewFigures, PreviewProgress } from './SummaryPanel.tsx';
import type { Exchange } from './useExchange.ts';

/** The outcome and the way on, for a screen too narrow to show the summary beside each step. */
export function BottomBar({ exchange, step, onNext }: { exchange: Exchange; step: DeskStep; onNext: () => void }) {
  const t = useT();
  const { pending, preview, posting, canCommit, returnsValid } = exchange;
  const outcome = preview && exchangeOutcome(preview.settlement);
  // An even swap has nothing to settle, so it can be confirmed where it is chosen. That turns out while the thumb may be on
  // its way to Next, which stays where it is.
  const isEvenSwap =
    step === 'return' && pending.taken.length > 0 && outcome?.kind === 'even' && (canCommit || posting.busy);
  return (
    <>
      {step !== 'pay' && <ExchangeErrorAlert error={posting.error} />}
      <ActionBar
        pinned
        summary={
          outcome ? (
            <PreviewFigures exchange={exchange}>
              <OutcomeFigure {...outcome} />
            </PreviewFigures>
          ) : (
            !returnsValid && <NothingChosen pending={pending} />
          )
        }
      >
        <PreviewProgress exchange={exchange} />
        {(step === 'pay' || isEvenSwap) && (
          <TotalButton
            size="large"
            pending={exchange.isPending}
            disabled={!canCommit}
            onClick={() => exchange.commitExchange()}
          >
            {t(posting.busy ? 'exchange.saving' : 'common.confirm')}
          </TotalButton>
        )}
        {step !== 'pay' && (
          // A button of its own for each step, so that a double tap takes one step only.
          <Button
            key={step}
            variant={isEvenSwap ? 'outlined' : 'contained'}
            size="large"
            disabled={!returnsValid}
            onClick={onNext}
          >
            {t('common.next')}
          </Button>
        )}
      </ActionBar>
    </>
  );
}

function OutcomeFigure({ kind, amount }: Outcome) {
  const t = useT();
  const isEven = kind === 'even';
  return (
    <div>
      <Typography variant="caption" color="textSecondary">
        {t(isEven ? 'exchange.out.evenSub' : `exchange.out.${kind}`)}
      </Typography>
      <Box sx={{ fontSize: 20, fontWeight: 700, lineHeight: 1.2, color: isEven ? 'success.main' : undefined }}>
        {isEven ? t('exchange.out.evenShort') : formatRupees(amount)}
      </Box>
    </div>
  );
}
