import { useState } from 'react';
import { useForm } from '#ui/useForm.ts';
import { openingPaymentRows } from './paymentRows.ts';

/**
 * The form of a money dialog: payment rows that propose `amount`, beside the dialog's other fields. They keep the
 * amount of the opening: one that changes meanwhile, through another device or a save that seemed to fail, must not
 * replace what was typed. Only another `account`, chosen in the dialog itself, proposes afresh.
 */
export function useAmountForm<Fields extends object>(amount: number | null, fields: Fields, account?: string) {
  const form = useForm(() => ({ ...fields, rows: openingPaymentRows(amount) }));
  const [proposedFor, setProposedFor] = useState(account);
  if (account !== proposedFor) {
    setProposedFor(account);
    form.set({ ...form.values, rows: openingPaymentRows(amount) });
  }
  return form;
}
