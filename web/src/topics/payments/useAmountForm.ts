import { useState } from 'react';
import { useForm } from '#ui/useForm.ts';
import { openingPaymentRows } from './paymentRows.ts';

/**
 * The form of a money dialog: payment rows that propose `amount`, beside the dialog's other fields. It starts again
 * when the amount changes. That is done here and not by mounting the dialog anew, which would give it a new
 * idempotency id just when the amount may have changed because a save that seemed to fail went through.
 */
export function useAmountForm<Fields extends object>(amount: number | null, fields: Fields) {
  const opening = () => ({ ...fields, rows: openingPaymentRows(amount) });
  const form = useForm(opening);
  const [proposed, setProposed] = useState(amount);
  if (amount !== proposed) {
    setProposed(amount);
    form.reset(opening());
  }
  return form;
}
