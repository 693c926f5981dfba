/*
 * Holds which money dialog is open and which receipt is shown, and gives the screen a start
 * function and the elements to place.
 */
import type { CustomerBalances } from '@mirvo/domain/api/customers.ts';
import type { MoneyVoucherKind } from '@mirvo/domain/customers.ts';
import { useState } from 'react';
import { ReceiptResultDialog, type ReceiptResult } from '#topics/payments/ReceiptResultDialog.tsx';
import { CustomerMoneyDialog, type MoneyAction } from './CustomerMoneyDialog.tsx';

/** Takes udhaar payments and advances and pays refunds, then shows the receipt. The screen places `dialogs` once. */
export function useMakeCustomerMoneyActions() {
  // Null unmounts the dialog, so a start after a close seeds its state from the new balances.
  const [action, setAction] = useState<MoneyAction | null>(null);
  // Kept apart from the action, so the receipt can stay up once the money dialog has closed.
  const [receipt, setReceipt] = useState<ReceiptResult | null>(null);
  return {
    start: (kind: MoneyVoucherKind, customer: MoneyAction['customer'], balances: CustomerBalances) =>
      setAction({ kind, customer, balances }),
    dialogs: (
      <>
        {action && <CustomerMoneyDialog {...action} onSaved={setReceipt} onClose={() => setAction(null)} />}
        <ReceiptResultDialog value={receipt} onClose={() => setReceipt(null)} />
      </>
    ),
  };
}
