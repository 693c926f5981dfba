/*
 * Asks what a settlement leaves open: how the customer pays, what becomes of surplus credit, and
 * who the customer is. Each component reads the figures of a settlement and draws nothing when its
 * question does not arise. Answers go into the choices of the exchange, which all three share;
 * isQuickUdhaar, for one, brings up the due date in the first and makes the customer required in
 * the last.
 */
import type { ExchangeSettlement } from '@mirvo/domain/api/exchange.ts';
import { istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { SETTLE_CHOICES } from '@mirvo/domain/exchange.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { EXCHANGE_PAY_MODES } from './settlement.ts';
import type { Exchange } from './useExchange.ts';

interface Props {
  exchange: Exchange;
  settlement: ExchangeSettlement;
}

/**
 * Days from today for the due date that is filled in when udhaar is picked and no date is set.
 */
const UDHAAR_DAYS = 30;

/** How the customer pays for dearer pairs. */
export function PayChoices({ exchange: { choices, isQuickUdhaar }, settlement }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Split and a single mode shut each other out on screen. Picking a mode turns split off; turning
  // split on leaves payMode out of the change and shows no mode as chosen. A due date already
  // entered survives a change of mode.
  const { payMode, split, dueDate } = choices.values;
  if (settlement.toPay <= 0) return null;
  // Udhaar is offered only to staff who may create it; the other modes do not depend on that
  // right.
  const modes = EXCHANGE_PAY_MODES.filter((mode) => mode !== 'UDHAAR' || can('udhaar', 'create'));
  return (
    <>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-end', gap: 1 }}>
        <ChoiceChips
          label={t('exchange.pay.how')}
          options={toOptions(modes, (mode) => t(`exchange.mode.${mode}`))}
          value={split ? null : payMode}
          onChange={(mode) =>
            choices.set({
              payMode: mode,
              split: false,
              dueDate: dueDate || (mode === 'UDHAAR' ? istDatePlusDays(UDHAAR_DAYS) : ''),
            })
          }
        />
        <Button
          aria-pressed={split}
          variant={split ? 'contained' : 'outlined'}
          onClick={() => choices.set({ split: true })}
          sx={{ minHeight: 44 }}
        >
          {t('exchange.pay.split')}
        </Button>
      </Box>
      {isQuickUdhaar && (
        <DateField
          look="around"
          required
          clearable
          label={t('exchange.pay.dueDate')}
          min={todayIst()}
          error={!dueDate}
          helperText={t('exchange.pay.udhaarHint')}
          {...choices.field('dueDate')}
        />
      )}
    </>
  );
}

/** What becomes of credit beyond the new pairs, in a shop that gives a choice. */
export function SurplusChoices({
  exchange: { choices, settle, refundAllowed },
  settlement: { refund, balance, refundable = refund, keepable },
}: Props) {
  const t = useT();
  // The test uses refundable, which falls back to refund when the settlement does not give it.
  // With refund 0, refundable 500 and balance 0 the question still appears, so it does not vanish
  // merely because nothing is being refunded under the present choice.
  if (!refundAllowed || refundable + balance <= 0) return null;
  return (
    <>
      <ChoiceChips
        label={t('exchange.settle.how')}
        options={toOptions(SETTLE_CHOICES, (choice) =>
          // All of it would go against other udhaar.
          choice === 'CREDIT' && keepable === 0 ? t('exchange.sum.udhaar') : t(`exchange.settle.${choice}`),
        )}
        value={settle}
        onChange={(chosen) => choices.set({ settle: chosen })}
      />
      {settle === 'REFUND' && refund > 0 && (
        <ChoiceChips
          label={t('exchange.settle.refundBy')}
          options={toOptions(PAYMENT_MODES, (mode) => t(`exchange.mode.${mode}`))}
          {...choices.field('refundMode')}
        />
      )}
      {settle === 'REFUND' && balance > 0 && (
        <Hint>{t('exchange.settle.notMoney', { amount: formatRupees(balance) })}</Hint>
      )}
    </>
  );
}

/** Asks who the customer is when the bill does not say, and it matters. */
export function CustomerChoice({ exchange, settlement }: Props) {
  const t = useT();
  const { pending, choices, isCustomerMissing, isQuickUdhaar } = exchange;
  const { customer } = choices.values;
  // Any one of these causes is enough. The last holds even when neither flag is set: a balance
  // above 0 needs a customer.
  const required = isCustomerMissing || isQuickUdhaar || settlement.balance > 0;
  // Without a bill the picker is always there. With one, it is hidden if the bill names a
  // customer, or if none is required and none was picked. A customer already picked keeps it open
  // after the need has gone, so the pick can still be seen and changed.
  if (pending.bill && (pending.bill.invoice.customer || !(required || customer))) return null;
  return (
    <>
      {isCustomerMissing && <Alert severity="warning">{t('exchange.settle.needCustomer')}</Alert>}
      {isQuickUdhaar && !customer && <Alert severity="warning">{t('exchange.pay.udhaarNeedCustomer')}</Alert>}
      <CustomerPicker
        required={required}
        label={t(required ? 'common.customer' : 'exchange.settle.customerOptional')}
        {...choices.field('customer')}
      />
    </>
  );
}
