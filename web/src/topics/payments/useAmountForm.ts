import { useState } from 'react';
import { isSame } from '#ui/merge.ts';
import { useForm } from '#ui/useForm.ts';
import { openingPaymentRows } from './paymentRows.ts';

/** Reads the amount that a money dialog proposes again, just before the money is booked. */
export type AmountNow = () => Promise<number | null>;

const proposal = (amount: number | null) => ({ amount, rows: openingPaymentRows(amount) });

/**
 * The form of a money dialog: payment rows that propose `amount`, beside the dialog's other fields. They keep the
 * amount of the opening: one that changes meanwhile, through another device or a save that seemed to fail, must not
 * replace what was typed. Only another `account`, chosen in the dialog itself, starts afresh.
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
  const source =
    amountNow &&
    form.figures(async (known) => {
      const now = proposal(await amountNow());
      // A new proposal takes the place of the last one, never of an amount that was typed.
      const isTyped = !isSame(form.values.rows, known.rows);
      return { ...known, ...now, ...(isTyped && { rows: known.rows }) };
    });
  return { ...form, source };
}
