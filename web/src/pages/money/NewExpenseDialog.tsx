/*
 * Takes down a new expense with its head, amount, payment mode, note, date and an optional receipt
 * photo. All fields live in one form object, from which the submit condition and the save are both
 * derived. The page supplies the heads to choose from, and FormDialog calls save with an id. After
 * a save the form is emptied, unless it has been changed in the meantime.
 */
import { isOtherExpenseHead } from '@mirvo/domain/expenseHeads.ts';
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { useT } from '#platform/messages.ts';
import { useToday } from '#platform/today.ts';
import { expenseHeadLabel } from '#topics/reports/expenses.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhotoPicker } from '#ui/PhotoPicker.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { addExpense, EXPENSE_KEYS } from './api.ts';
import { modeOptions } from './entries.ts';

interface Values {
  category: string;
  amount: number | null;
  mode: PaymentMode;
  note: string;
  /** None is today, also after midnight. */
  date?: string;
  /**
   * A list because the picker works with one, though it is limited to a single photo; saving sends
   * the first, or null when there is none.
   */
  photos: string[];
}

/**
 * The date is spelled out as undefined because this object is also applied as a patch after
 * saving: were the key left out, a date picked for the last expense would carry over to the next.
 */
const EMPTY: Values = { category: '', amount: null, mode: 'CASH', note: '', date: undefined, photos: [] };

/** Stays mounted with its page, so that what was typed outlasts a closing. */
export function NewExpenseDialog({
  open,
  heads,
  onClose,
}: {
  open: boolean;
  /**
   * May be empty, in which case the select shows a hint instead of leaving its empty list
   * unexplained.
   */
  heads: readonly string[];
  onClose: () => void;
}) {
  const t = useT();
  const form = useForm(EMPTY);
  const { category, amount, mode, date, photos } = form.values;
  // Blank text becomes null here once, so the submit condition and the saved expense agree on what
  // counts as no note.
  const note = blankToNull(form.values.note);
  // For such a head the note becomes required and its label asks what the money was for; for the
  // others it stays optional.
  const needsNote = isOtherExpenseHead(category);
  // Today is also the latest day allowed. Choosing it stores undefined, so an untouched form moves
  // on with the day.
  const today = useToday();

  // Submitting asks for a head and an amount above 0, so the fallback to 0 is there for the type.
  // The identity check tells whether the form still holds the very values that were sent; if not,
  // the empty patch leaves the newer ones as they are.
  async function save(id: string): Promise<void> {
    await addExpense({ id, category, amount: amount ?? 0, mode, note, receiptFile: photos[0] ?? null, date });
    // Whoever did not wait for the answer may have typed the next one by now.
    form.set((now) => (now === form.values ? EMPTY : {}));
  }

  return (
    <FormDialog
      open={open}
      title={t('money.exp.add')}
      canSubmit={category !== '' && (amount ?? 0) > 0 && (!needsNote || note !== null)}
      onSubmit={save}
      success={t('money.exp.saved')}
      refresh={EXPENSE_KEYS}
      onClose={onClose}
    >
      <OptionSelect
        autoFocus
        amountNext
        label={t('money.exp.head')}
        options={toOptions(heads, expenseHeadLabel)}
        helperText={heads.length === 0 && t('money.exp.noHeads')}
        {...form.field('category')}
      />
      <FieldGrid minWidth={150}>
        <RupeeField label={t('common.amount')} {...form.field('amount')} />
        <OptionSelect label={t('common.paymentMode')} options={modeOptions(PAYMENT_MODES)} {...form.field('mode')} />
      </FieldGrid>
      <TextInput
        required={needsNote}
        label={needsNote ? t('money.exp.whatFor') : `${t('common.notes')} (${t('common.optional')})`}
        maxLength={200}
        {...form.field('note')}
      />
      <DateField
        look="back"
        label={t('common.date')}
        max={today}
        value={date ?? today}
        onChange={(day) => form.set({ date: day === today ? undefined : day })}
      />
      <PhotoPicker kind="receipt" max={1} label={t('money.exp.receiptPhoto')} {...form.field('photos')} />
    </FormDialog>
  );
}
