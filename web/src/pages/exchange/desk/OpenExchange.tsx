import ArrowBackIcon from '@mui/icons-material/ArrowBack';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { SavedExchange } from '#topics/offline/saveInvoice.ts';
import { PaymentDialog } from '#topics/payments/PaymentDialog.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { useIsWideScreen } from '#ui/screen.ts';
import { mayHideFields } from '#ui/unreadFields.ts';
import { exchangeErrorText } from '../exchangeError.ts';
import { BottomBar } from './BottomBar.tsx';
import { isExchangeAllowed, type PendingExchange } from './pendingExchange.ts';
import { ReturnStep } from './ReturnStep.tsx';
import { StepStrip, StepTitle, type DeskStep } from './StepStrip.tsx';
import { SummaryPanel } from './SummaryPanel.tsx';
import { TakeStep } from './TakeStep.tsx';
import { useDeskKeys } from './useDeskKeys.ts';
import { useExchange } from './useExchange.ts';

interface Props {
  start: PendingExchange;
  onBooked: (result: SavedExchange) => void;
  onLeave: () => void;
}

const COLUMNS = { xs: 'minmax(0, 1fr)', md: 'minmax(0, 7fr) minmax(0, 5fr)' };

/** The steps between finding a bill and the done card. Leaving them forgets the exchange, with the ids of its posting. */
export function OpenExchange({ start, onBooked, onLeave }: Props) {
  const t = useT();
  const wide = useIsWideScreen();
  const exchange = useExchange(start, onBooked);
  const { pending, preview, posting, commitExchange } = exchange;
  const [reached, setReached] = useState<DeskStep>('return');
  const [leaving, setLeaving] = useState(false);

  const steps: DeskStep[] = ['return'];
  if (isExchangeAllowed(pending)) steps.push('take');
  if (!wide) steps.push('pay');
  // Turning a tablet can take the step away that it was on.
  const step = steps.includes(reached) ? reached : 'return';
  const neighbour = (offset: number) => steps[steps.indexOf(step) + offset];

  function next() {
    // A pair that is still being looked up would miss the exchange.
    if (exchange.returnsValid && mayHideFields()) setReached(neighbour(1) ?? step);
  }

  /** While it is being saved, the answer would otherwise take the place of the exchange that was begun next. */
  const leave = () => posting.leave() && onLeave();

  function back() {
    const previous = neighbour(-1);
    if (!posting.mayLeave) return;
    if (previous) setReached(previous);
    else if (pending.items.length + pending.taken.length > 0) setLeaving(true);
    else leave();
  }
  useDeskKeys({ confirm: () => commitExchange(), back, next });

  return (
    <>
      <StepStrip step={step} />
      <Box sx={{ display: 'grid', gridTemplateColumns: COLUMNS, gap: 3, alignItems: 'start', mb: { xs: 14, md: 2 } }}>
        <Stack spacing={1.5} useFlexGap>
          <Button data-steps-back startIcon={<ArrowBackIcon />} onClick={back} sx={{ alignSelf: 'flex-start', my: -1 }}>
            {t(step === 'return' ? 'exchange.otherBill' : 'common.back')}
          </Button>
          {step === 'return' && <ReturnStep exchange={exchange} onNext={next} />}
          {step === 'take' && <TakeStep exchange={exchange} />}
          {step === 'pay' && (
            <>
              <StepTitle>{t('exchange.step.pay')}</StepTitle>
              <SummaryPanel exchange={exchange} />
            </>
          )}
        </Stack>
        {wide && (
          <Box sx={{ position: 'sticky', top: 72 }}>
            <SummaryPanel exchange={exchange} withConfirm />
          </Box>
        )}
      </Box>
      {!wide && <BottomBar exchange={exchange} step={step} onNext={next} />}

      {exchange.isSplitting && preview && (
        <PaymentDialog
          key={preview.settlement.toPay}
          total={preview.settlement.toPay}
          customer={null}
          canCredit={exchange.customerKnown}
          online
          shop={exchange.shop}
          busy={posting.busy}
          error={posting.error}
          errorText={exchangeErrorText}
          onSave={(payments, dueDate) => commitExchange({ payments, dueDate })}
          onClose={() => exchange.choices.set({ split: false })}
        />
      )}
      <ConfirmDialog
        open={leaving}
        danger
        title={t('exchange.leave')}
        confirmLabel={t('exchange.leaveYes')}
        onConfirm={leave}
        onClose={() => setLeaving(false)}
      />
    </>
  );
}
