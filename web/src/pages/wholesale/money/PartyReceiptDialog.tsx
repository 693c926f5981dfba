/*
 * Records money received from a party and sets it against the party's open bills. The payment rows
 * give `total`; `chosen` says whether the bills are cleared oldest first or by amounts typed for
 * each. From these and the outstanding query come the checks that allow the save. `AgainstBills`
 * shows the split and switches between the two ways, while the dialog keeps the state.
 */
import type { OpenBill } from '@mirvo/domain/api/wholesale/parties.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { shareInOrder } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { Verdict } from '#ui/Verdict.tsx';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { cleanWholesalePaymentRows, newWholesalePaymentRow } from '../kit/paymentRows.ts';
import { openBillName, Wrap } from '../kit/text.tsx';
import { WholesalePaymentEditor } from '../kit/WholesalePaymentEditor.tsx';

/** The amounts typed against bills, by `keyOf`; null while the oldest are cleared first. */
type Chosen = Partial<Record<string, number | null>> | null;

/** A bill of which a part is due earlier has a row for each. */
const keyOf = ({ invoiceId, dueDate }: OpenBill) => `${invoiceId} ${dueDate}`;

export function PartyReceiptDialog({ party, onClose }: { party: { id: string; name: string }; onClose: () => void }) {
  const t = useT();
  const outstanding = useQuery(wholesaleQueries.outstanding(party.id));
  // Given as a function because each new row takes a fresh key from a running counter.
  const form = useForm(() => ({ rows: [newWholesalePaymentRow()], date: todayIst(), note: '' }));
  // Null and `{}` differ: null is the automatic way, while `{}` is the manual way with nothing
  // typed yet.
  const [chosen, setChosen] = useState<Chosen>(null);
  const { rows, date, note } = form.values;

  const bills = outstanding.data?.bills ?? [];
  // Undefined until the query has answered. A balance below 0 counts as 0, so such a party owes
  // nothing and any payment is too much.
  const dues = outstanding.data && Math.max(0, outstanding.data.balances.UDHAAR);
  const total = sumPayments(rows);
  // Bills with an empty or 0 amount are left out. A bill with two due dates can give two entries
  // with the same `invoiceId`. In the automatic way the list is empty.
  const allocations = bills.flatMap((bill) => {
    const amount = chosen?.[keyOf(bill)];
    return amount ? { invoiceId: bill.invoiceId, amount } : [];
  });
  // What the typed amounts leave over: with 1,000 received and 600 and 300 typed it is 100. A rest
  // may be saved and gets a hint; below 0 more was typed than received, and the save is off.
  const unplaced = total - sumPayments(allocations);
  // Stays false while the dues are unknown, so `canSubmit` tests for that separately.
  const tooMuch = dues !== undefined && total > dues;
  // Checks each row against its own outstanding part. A total that fits does not rule this out:
  // 500 typed against a bill of 300 is still over.
  const overBill = bills.some((bill) => (chosen?.[keyOf(bill)] ?? 0) > bill.outstanding);

  const source = useShownFigures(wholesaleQueries.outstanding(party.id), ({ balances }) => balances.UDHAAR, total > 0);
  // Leaves `allocations` undefined in the automatic way; in the manual way the list is sent even
  // when empty. Payment rows without an amount are dropped on the way.
  const save = (id: string) =>
    wholesaleApi.receipt({
      id,
      customerId: party.id,
      payments: cleanWholesalePaymentRows(rows),
      date,
      note: unlessBlank(note),
      allocations: chosen ? allocations : undefined,
    });

  // Saving needs loaded dues, an amount above 0 but not above the dues, and typed shares that fit
  // both the total and their bills.
  return (
    <WholesaleDialog
      title={joinParts(t('wholesale.receipt.title'), party.name)}
      submitLabel={joinParts(t('wholesale.receipt.save'), total > 0 && formatRupees(total))}
      canSubmit={dues !== undefined && total > 0 && !tooMuch && unplaced >= 0 && !overBill}
      pending={total > 0 && outstanding.isLoading}
      onSubmit={save}
      source={source}
      success={(saved) => t('wholesale.receipt.saved', { number: saved.number, amount: formatRupees(saved.total) })}
      onClose={onClose}
    >
      <Typography>
        {t('wholesale.receipt.owes')}: <Verdict bad>{formatRupees(dues)}</Verdict>
      </Typography>
      <WholesalePaymentEditor autoFocus {...form.field('rows')} />
      {tooMuch && <Hint color="error">{t('wholesale.receipt.tooMuch', { amount: formatRupees(dues) })}</Hint>}
      <FieldGrid>
        <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
        <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
      </FieldGrid>
      <WholesaleLoaded query={outstanding}>
        {() => bills.length > 0 && <AgainstBills bills={bills} total={total} chosen={chosen} onChange={setChosen} />}
      </WholesaleLoaded>
      {chosen && unplaced > 0 && <Hint>{t('wholesale.receipt.restFifo', { amount: formatRupees(unplaced) })}</Hint>}
      {unplaced < 0 && <Hint color="error">{t('wholesale.receipt.allocOver')}</Hint>}
    </WholesaleDialog>
  );
}

interface AgainstProps {
  bills: OpenBill[];
  total: number;
  chosen: Chosen;
  /**
   * Gets the whole new map, or null to go back to the automatic way.
   */
  onChange: (chosen: Chosen) => void;
}

const BILL_LINE = { display: 'flex', alignItems: 'center', gap: 1.5, py: 1, borderBottom: 1, borderColor: 'divider' };

/**
 * Lists the open bills with what each receives: a figure worked out from the total, or a field to
 * type in.
 */
function AgainstBills({ bills, total, chosen, onChange }: AgainstProps) {
  const t = useT();
  const rooms = bills.map((bill) => bill.outstanding);
  // Matched to the bills by index, so bills, rooms and shares must keep one order. These shares
  // are for show: they are never sent with the receipt.
  const shares = shareInOrder(total, rooms);
  // Switching to manual starts with empty fields, not with the shares shown before. Switching back
  // drops what was typed.
  return (
    <div>
      <Wrap spread>
        <b>{t('wholesale.receipt.against')}</b>
        <SwitchField
          label={t('wholesale.receipt.manual')}
          value={chosen !== null}
          onChange={(on) => onChange(on ? {} : null)}
        />
      </Wrap>
      {!chosen && <Hint>{t('wholesale.receipt.fifoHelp')}</Hint>}
      {bills.map((bill, index) => {
        // Renamed to `count` because the message for days late takes it under that name.
        const { dueDate, daysOverdue: count, outstanding } = bill;
        // Serves both as React key and as the entry in `chosen`, and must match what the dialog
        // uses to read the amounts back.
        const key = keyOf(bill);
        const name = openBillName(bill);
        // An empty `{}` is truthy, so the fields appear as soon as the switch is on. A share of 0
        // is passed as null.
        return (
          <Box key={key} sx={BILL_LINE}>
            <Box sx={{ flex: 1, minWidth: 0 }}>
              {name}
              <Hint color={count > 0 ? 'error' : 'textSecondary'}>
                {joinParts(
                  formatDate(dueDate),
                  count > 0 && t('wholesale.daysLate', { count }),
                  formatRupees(outstanding),
                )}
              </Hint>
            </Box>
            {chosen ? (
              <RupeeField
                autoFocus={index === 0}
                aria-label={name}
                error={(chosen[key] ?? 0) > outstanding}
                value={chosen[key]}
                onChange={(amount) => onChange({ ...chosen, [key]: amount })}
                sx={{ width: 130 }}
              />
            ) : (
              <MoneyText value={shares[index] || null} bold color="success.main" />
            )}
          </Box>
        );
      })}
    </div>
  );
}
