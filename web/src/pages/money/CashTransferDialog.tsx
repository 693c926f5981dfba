/*
 * Records money moved from one payment mode to another, such as cash paid into the bank. The two
 * quick buttons and the two selects write the same pair of form values, so either way leads to the
 * same save. FormDialog calls save with an id, and the day book queries are refreshed through its
 * refresh keys.
 */
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import Button from '@mui/material/Button';
import { useRef } from 'react';
import { useT } from '#platform/messages.ts';
import { useToday } from '#platform/today.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { transferMoney } from './api.ts';
import { modeOptions } from './entries.ts';

interface Values {
  from: PaymentMode;
  to: PaymentMode;
  amount: number | null;
  /** None is today, also after midnight. */
  date?: string;
  note: string;
}

/**
 * The constant assertion keeps the modes as literals; widened to plain strings they would not fit
 * PaymentMode when a button sets them.
 */
const USUAL_TRANSFERS = [
  { label: 'money.transfer.deposit', from: 'CASH', to: 'BANK' },
  { label: 'money.transfer.withdraw', from: 'BANK', to: 'CASH' },
] as const;

/** Stays mounted with its page, so that what was typed outlasts a closing. */
export function CashTransferDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const t = useT();
  // The date is left out on purpose: a missing one is shown as today.
  const form = useForm<Values>({ from: 'CASH', to: 'BANK', amount: null, note: '' });
  const { from, to, amount, date, note } = form.values;
  // Picking today's date stores undefined instead of the day. A form left open on the 15th
  // therefore shows the 16th after midnight, whereas a picked 14th stays the 14th.
  const today = useToday();
  const amountField = useRef<HTMLInputElement>(null);
  const modes = modeOptions(PAYMENT_MODES);

  // The amount falls back to 0 only to satisfy the type, as submitting asks for more than 0 and
  // for two different modes. Values are compared by identity with those that were sent, and an
  // empty patch leaves a newer entry alone. The reset covers amount and note, so direction and
  // date remain for the next transfer.
  async function save(id: string): Promise<void> {
    await transferMoney({ id, from, to, amount: amount ?? 0, note: unlessBlank(note), date });
    // Whoever did not wait for the answer may have typed the next one by now.
    form.set((now) => (now === form.values ? { amount: null, note: '' } : {}));
  }

  return (
    <FormDialog
      open={open}
      title={t('money.transfer.title')}
      canSubmit={from !== to && (amount ?? 0) > 0}
      onSubmit={save}
      success={t('money.transfer.done')}
      refresh={[['daybook']]}
      onClose={onClose}
    >
      <FieldGrid minWidth={150}>
        {USUAL_TRANSFERS.map(({ label, ...pair }) => (
          <Button
            key={label}
            variant={pair.from === from && pair.to === to ? 'contained' : 'outlined'}
            onClick={() => {
              // The pair holds just the two modes, since the label was split off, so an amount
              // already typed survives the click.
              form.set(pair);
              // The button took the focus; this moves it on to the amount, which is what remains
              // to be typed.
              amountField.current?.focus();
            }}
            sx={{ height: '100%' }}
          >
            {t(label)}
          </Button>
        ))}
        <OptionSelect label={t('money.transfer.from')} options={modes} {...form.field('from')} />
        <OptionSelect
          label={t('money.transfer.to')}
          options={modes}
          error={from === to}
          helperText={from === to && t('money.transfer.same')}
          {...form.field('to')}
        />
        <RupeeField autoFocus inputRef={amountField} label={t('common.amount')} {...form.field('amount')} />
        <DateField
          look="back"
          label={t('common.date')}
          max={today}
          value={date ?? today}
          onChange={(day) => form.set({ date: day === today ? undefined : day })}
        />
        <FullRow>
          <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
        </FullRow>
      </FieldGrid>
    </FormDialog>
  );
}
