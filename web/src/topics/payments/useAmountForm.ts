import { useState } from 'react';
import { useForm } from '#ui/useForm.ts';
import { openingPaymentRows } from './paymentRows.ts';

/** Reads the amount that a money dialog proposes again, just before the money is booked. */
export type AmountNow = () => Promise<number | null>;

const proposal = (amount: number | null) => ({ amount, rows: openingPaymentRows(amount) });

/**
 * The form of a money dialog: payment rows that propose `amount`, beside the dialog's other fields. They keep the
 * amount of the opening until the save looks again. Only another `account`, chosen in the dialog itself, proposes afresh.
 */
export function useAmountForm<Fields extends object>(
  amount: number | null,
  fields: Fields,
  { account, amountNow }: { account?: string; amountNow?: AmountNow },
) {
  const form = useForm(() => ({ ...fields, ...proposal(amount) }));
  const [proposedFor, setProposedFor] = useState(account);
  if (account !== proposedFor) {
    setProposedFor(account);
    form.reset({ ...fields, ...proposal(amount) });
  }
  const source = amountNow && form.figures(async (known) => ({ ...known, ...proposal(await amountNow()) }));
  return { ...form, source };
}
