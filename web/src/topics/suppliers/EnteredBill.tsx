/*
 * Handles a supplier's bill that was already entered. `enteredBill` turns the refusal of a save
 * into the earlier bill's number and date, or null for any other error, and the dialog shows these
 * and lets the user save all the same.
 */
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { formatDate } from '#ui/format.ts';

export interface EnteredBill {
  number: string;
  date: string;
}

/**
 * Error details are untyped, so one that is missing or not a text becomes an empty text.
 */
const textOf = (detail: unknown) => (typeof detail === 'string' ? detail : '');

/** The earlier entry of a supplier's bill, where that is why a save was refused. */
export const enteredBill = (error: unknown): EnteredBill | null =>
  isApiErrorCode(error, 'SUPPLIER_BILL_DUPLICATE')
    ? { number: textOf(error.details?.number), date: textOf(error.details?.date) }
    : null;

interface Props {
  entered: EnteredBill;
  billNo: string;
  onSave: () => Promise<unknown>;
  onClose: () => void;
}

export function EnteredBillDialog({ entered: { number, date }, billNo, onSave, onClose }: Props) {
  const t = useT();
  return (
    <ConfirmDialog
      title={t('purchases.form.dupTitle')}
      body={t('purchases.form.dupBody', { billNo: billNo.trim(), number, date: formatDate(date) })}
      confirmLabel={t('purchases.form.dupSave')}
      onConfirm={onSave}
      onClose={onClose}
    />
  );
}
