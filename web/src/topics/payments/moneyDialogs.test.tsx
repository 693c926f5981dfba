/*
 * Runs the row clean-up and both money dialogs the way a cashier would: it types into labelled
 * fields, presses buttons, and checks the screen and what reaches `onSubmit`. Amounts are passed
 * in paise but typed in rupees, so 30000 stands for 300. All dialogs render inside one shared
 * query client whose queries are off by default, and the page is cleared after each test.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { type MoneyIn, MoneyInDialog } from './MoneyInDialog.tsx';
import { cleanPaymentRows, newPaymentRow } from './paymentRows.ts';
import { SettleDialog } from './SettleDialog.tsx';

afterEach(cleanup);

const client = new QueryClient({ defaultOptions: { queries: { enabled: false } } });
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

function type(label: RegExp, value: string): void {
  // A split payment has several Amount fields, and the last belongs to the newest row.
  // `getAllByLabelText` throws when nothing matches, so a wrong label fails the test here.
  const field = screen.getAllByLabelText(label).at(-1);
  if (field) fireEvent.change(field, { target: { value } });
}

test('only rows that hold money are sent, and cash without a reference or account', () => {
  const typed = { txnRef: ' 4471 ', bankAccountId: 'sbi' };
  // Both filled rows carry the same extras: cash must send them as null, UPI must trim ' 4471 ' to
  // '4471'. The rows of 0 and of null must both go.
  const rows = [
    { ...newPaymentRow(100), ...typed },
    { ...newPaymentRow(200, 'UPI'), ...typed },
    newPaymentRow(0),
    newPaymentRow(),
  ];
  expect(cleanPaymentRows(rows)).toEqual([
    { mode: 'CASH', amount: 100, txnRef: null, bankAccountId: null },
    { mode: 'UPI', amount: 200, txnRef: '4471', bankAccountId: 'sbi' },
  ]);
});

test('money in: split up to the maximum, and every attempt carries the same id', async () => {
  const onSubmit = vi.fn().mockRejectedValueOnce(new ApiError('TIMEOUT', 0));
  const onClose = vi.fn();
  const dialog = (suggested: number) => (
    <MoneyInDialog title="Receive" suggested={suggested} max={50000} withDate onSubmit={onSubmit} onClose={onClose} />
  );
  const { rerender } = render(dialog(30000), { wrapper });
  fireEvent.click(button('Split payment'));
  // The first row already holds 30000 of the 50000 allowed. Another 200.01 makes 50001, one paisa
  // too many, while 200 lands exactly on the maximum.
  type(/^Amount/, '200.01');
  expect(button('Save').disabled).toBe(true);
  type(/^Amount/, '200');
  fireEvent.click(button('Save'));
  await screen.findByText(/took too long/);
  const [[first]] = onSubmit.mock.calls as [[MoneyIn]];
  // `toStrictEqual` also rejects keys that hold undefined, so fields left alone, such as the
  // notes, must be absent from the request.
  expect(first).toStrictEqual({
    id: expect.any(String),
    payments: [
      expect.objectContaining({ mode: 'CASH', amount: 30000 }),
      expect.objectContaining({ mode: 'UPI', amount: 20000 }),
    ],
  });

  // The save that timed out may have gone through, and changed what is due.
  rerender(dialog(10000));
  fireEvent.click(button('Save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSubmit).toHaveBeenLastCalledWith(first);
});

test('another account starts afresh, without what was typed for the last or why that was refused', async () => {
  const refund = (account: string, suggested: number) => (
    <MoneyInDialog
      title="Refund"
      account={account}
      suggested={suggested}
      onSubmit={() => Promise.reject(new ApiError('DAY_CLOSED', 409))}
      onClose={vi.fn()}
    />
  );
  const { rerender } = render(refund('ADVANCE', 30000), { wrapper });
  type(/^Notes/, 'Torn bill');
  fireEvent.click(button('Save'));
  await screen.findByRole('alert');
  // The same mounted dialog gets new props, so its state would survive if the changed account did
  // not reset it.
  rerender(refund('CREDIT_NOTE', 20000));
  expect(screen.queryByRole('alert')).toBeNull();
  expect(screen.getAllByRole<HTMLInputElement>('textbox').map((field) => field.value)).toEqual(['200', '']);
});

// An empty amount is fine where less may be paid, and an amount of 0 needs no typing; both then
// submit no payments.
test.each([
  { amount: 50000, upTo: false, typed: '400', warning: 'The payment must add up to ₹500.00 (now ₹400.00).' },
  { amount: 50000, upTo: true, typed: '501', warning: 'Not more than ₹500.00.' },
  { amount: 50000, upTo: true, typed: '', warning: undefined },
  { amount: 0, upTo: false, typed: null, warning: undefined },
])('settling $amount (up to: $upTo) with "$typed"', ({ amount, upTo, typed, warning }) => {
  // Never settles, so the dialog stays as the click left it while the checks run.
  const onSubmit = vi.fn(() => new Promise(() => {}));
  const texts = { title: 'Cancel order', amountLabel: 'Advance', confirmLabel: 'Give back' };
  render(<SettleDialog {...texts} amount={amount} upTo={upTo} reason onSubmit={onSubmit} onClose={vi.fn()} />, {
    wrapper,
  });
  if (typed !== null) type(/^Amount/, typed);
  expect(button('Give back').disabled).toBe(true);
  type(/^Reason/, ' No stock ');
  fireEvent.click(button('Give back'));

  // Without a status element this is undefined, which matches the rows that expect no warning.
  expect(screen.queryByRole('status')?.textContent).toBe(warning);
  expect(onSubmit.mock.calls).toEqual(warning ? [] : [[{ payments: [], reason: 'No stock' }, expect.any(String)]]);
});
