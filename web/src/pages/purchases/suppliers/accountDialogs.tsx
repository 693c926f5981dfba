/*
 * Two dialogs that change a supplier's account: one posts a payment split over rows, the other
 * sets the opening balance. Both give their submit call to FormDialog and pass refreshPurchasing
 * as its refresh. The pay dialog adds up its rows on each render, and that sum decides the
 * button's text and whether it can be pressed. It can also read the ledger afresh for the figure
 * owed, while the opening dialog works from the statement it is given.
 */
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { cleanPaymentRows, newPaymentRow, sumPayments } from '#topics/payments/paymentRows.ts';
import { setSupplierOpening } from '#topics/suppliers/api.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { RupeeAmountField } from '../entry/fields.tsx';
import { PurchasePaymentRows } from '../entry/PurchasePaymentRows.tsx';
import { refreshPurchasing, supplierBalanceText } from '../purchasing.ts';
import { paySupplier, supplierLedgerQuery, type SupplierStatement } from './api.ts';

interface PayProps {
  supplier: Supplier;
  /**
   * Above zero when the supplier is owed money. At zero or below, the payment rows get no upper
   * limit.
   */
  balance: number;
  onClose: () => void;
}

export function PaySupplierDialog({ supplier, balance, onClose }: PayProps) {
  const t = useT();
  // The balance sits in the form as owed, beside the typed values, so that the dialog's source can
  // supply a newer figure. A ledger without a balance counts as 0 there.
  const form = useForm({ owed: balance, rows: [newPaymentRow()], date: todayIst(), note: '' });
  const { owed, rows, date, note } = form.values;
  // Rows that add up to 0 keep the dialog from being submitted, and the button then shows no
  // amount.
  const total = sumPayments(rows);
  return (
    <FormDialog
      title={t('purchases.suppliers.payTitle', { name: supplier.name })}
      subtitle={supplierBalanceText(owed)}
      submitLabel={
        total > 0 ? t('purchases.suppliers.payAmount', { amount: formatRupees(total) }) : t('purchases.suppliers.pay')
      }
      canSubmit={total > 0}
      onSubmit={(id) =>
        paySupplier(supplier.id, { id, payments: cleanPaymentRows(rows), date, note: unlessBlank(note) })
      }
      source={form.figures(async () => ({ owed: (await readAgain(supplierLedgerQuery(supplier.id))).balance ?? 0 }))}
      success={(voucher) =>
        t('purchases.suppliers.paid', { amount: formatRupees(voucher.total), number: voucher.number })
      }
      refresh={refreshPurchasing}
      onClose={onClose}
    >
      <PurchasePaymentRows
        autoFocus
        rows={rows}
        onChange={form.field('rows').onChange}
        max={owed > 0 ? owed : undefined}
      />
      <FieldGrid>
        <DateField look="back" orToday label={t('common.date')} {...form.field('date')} />
        <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
      </FieldGrid>
    </FormDialog>
  );
}

export function SupplierOpeningDialog({ account, onClose }: { account: SupplierStatement; onClose: () => void }) {
  const t = useT();
  // A statement without an OPENING entry starts at 0. The state reads this only on the first
  // render, so a refreshed statement does not overwrite what is being typed.
  const [amount, setAmount] = useState(account.entries.find((entry) => entry.type === 'OPENING')?.amount ?? 0);
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('purchases.suppliers.opening')}
      onSubmit={() => setSupplierOpening(account.supplier.id, amount)}
      refresh={refreshPurchasing}
      onClose={onClose}
    >
      <RupeeAmountField
        autoFocus
        label={t('common.amount')}
        helperText={t('purchases.suppliers.openingSigned')}
        value={amount}
        onChange={setAmount}
      />
    </FormDialog>
  );
}
