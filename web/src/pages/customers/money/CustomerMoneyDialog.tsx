/*
 * Collects one customer money voucher, a receipt against udhaar, an advance or a refund, through
 * the shared MoneyInDialog. The kind picks the limit, the info block and the labels. The balances
 * handed in seed the state, and limitNow replaces them with a fresh read when the form asks for
 * one. A submit posts the voucher, and its answer, joined with the typed note, goes through
 * showReceipt to onSaved.
 */
import type { PostedMoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import type { Customer, CustomerBalances } from '@mirvo/domain/api/customers.ts';
import { REFUND_ACCOUNTS, type MoneyVoucherKind, type RefundAccount } from '@mirvo/domain/customers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { customerQuery } from '#topics/customers/api.ts';
import { HeldAdvance } from '#topics/payments/HeldAdvance.tsx';
import { MoneyInDialog } from '#topics/payments/MoneyInDialog.tsx';
import type { ReceiptResult } from '#topics/payments/ReceiptResultDialog.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { MONEY_QUERIES, postMoneyVoucher } from '../api.ts';

export interface MoneyAction {
  kind: MoneyVoucherKind;
  customer: Pick<Customer, 'id' | 'name' | 'phone' | 'language'>;
  /** As they stood when the dialog opened, so that a retry after a lost answer sends the same voucher. */
  balances: CustomerBalances;
}

interface Props extends MoneyAction {
  onSaved: (receipt: ReceiptResult) => void;
  onClose: () => void;
}

export function CustomerMoneyDialog({ kind, customer, onSaved, onClose, ...opening }: Props) {
  const t = useT();
  const [balances, setBalances] = useState(opening.balances);
  // Starts a refund on an account that holds money: ADVANCE 0 with CREDIT_NOTE 500 gives
  // CREDIT_NOTE, while 200 with 500 gives ADVANCE, as does nothing held in either.
  const [account, setAccount] = useState<RefundAccount>(
    balances.ADVANCE > 0 || balances.CREDIT_NOTE <= 0 ? 'ADVANCE' : 'CREDIT_NOTE',
  );
  const isRefund = kind === 'REFUND';
  // Null for ADVANCE means no suggested sum and no ceiling. The balances are a parameter so that
  // limitNow can work from its fresh answer.
  const limitOf = (held: CustomerBalances) => ({ RECEIPT: held.UDHAAR, ADVANCE: null, REFUND: held[account] })[kind];
  const limit = limitOf(balances);
  // Runs for advances alone; until it answers, the held sum below falls back to the balances in
  // state.
  const { data: latest } = useQuery({ ...customerQuery(customer.id), enabled: kind === 'ADVANCE' });
  const held = (latest?.balances ?? balances).ADVANCE;
  const advances = useShownFigures(customerQuery(customer.id), (now) => now.balances.ADVANCE);

  // setBalances takes effect in the next render, so the limit is worked out from `now`: `balances`
  // is still the old value within this call.
  async function limitNow() {
    const now = await readAgain(customerQuery(customer.id));
    setBalances(now.balances);
    return limitOf(now.balances);
  }

  // A refund passes no `phone`, though partyPhone carries the number for each kind.
  function showReceipt(voucher: PostedMoneyVoucher & { note?: string }) {
    onSaved({
      ...voucher,
      kind,
      title: t(`customers.money.doneTitle.${kind}`),
      partyName: customer.name,
      partyPhone: customer.phone,
      phone: isRefund ? null : customer.phone,
      customerId: customer.id,
      language: customer.language,
    });
  }

  const accountChoice = (
    <>
      <ChoiceChips
        aria-label={t('common.account')}
        value={account}
        onChange={setAccount}
        options={REFUND_ACCOUNTS.map((value) => ({
          value,
          label: joinParts(t(`customers.acc.${value}`), formatRupees(balances[value])),
          disabled: balances[value] <= 0,
        }))}
      />
      <Hint>{t('customers.money.refundHelp')}</Hint>
    </>
  );

  const advanceInfo = (
    <>
      <HeldAdvance amount={held} />
      <Hint>{t('customers.money.advanceHelp')}</Hint>
    </>
  );

  return (
    <MoneyInDialog
      title={t(`customers.money.title.${kind}`)}
      subtitle={customer.name}
      info={isRefund ? accountChoice : kind === 'ADVANCE' && advanceInfo}
      suggested={limit}
      {...(kind === 'ADVANCE' ? { source: advances } : { suggestedNow: limitNow })}
      account={account}
      max={limit}
      maxLabel={t(isRefund ? 'customers.money.refundable' : 'customers.money.udhaarDue')}
      confirmLabel={t(isRefund ? 'customers.money.payOut' : 'customers.money.receive')}
      withDate
      onSubmit={async (money) => {
        // The account goes along for a refund only. The note is set after the spread, so the typed
        // one wins over any in the answer.
        const request = { ...money, customerId: customer.id, account: isRefund ? account : undefined };
        return { ...(await postMoneyVoucher(kind, request)), note: money.note };
      }}
      success={({ number }) => t('customers.money.saved', { number })}
      refresh={MONEY_QUERIES}
      onSuccess={showReceipt}
      onClose={onClose}
    />
  );
}
