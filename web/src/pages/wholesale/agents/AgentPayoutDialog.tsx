/*
 * Records a payout to an agent, up to the balance owed. The form opens with one cash row for the
 * whole balance, and the total of the rows is worked out again on each render to set the button
 * text, the submit check and the error hint. The source reads the agents again and builds a new
 * balance and row through the same proposal function as the opening values.
 */
import type { WholesaleAgent } from '@mirvo/domain/api/wholesale/money.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { cleanWholesalePaymentRows, newWholesalePaymentRow } from '../kit/paymentRows.ts';
import { WholesalePaymentEditor } from '../kit/WholesalePaymentEditor.tsx';

interface Props {
  agent: WholesaleAgent;
  balance: number;
  onClose: () => void;
}

/**
 * Balance and rows are made together, so a balance that was read again comes with a row that
 * matches it.
 */
const proposal = (balance: number) => ({ balance, rows: [newWholesalePaymentRow('CASH', balance)] });

export function AgentPayoutDialog({ agent, balance: owed, onClose }: Props) {
  const t = useT();
  const form = useForm(() => ({ ...proposal(owed), date: todayIst(), note: '' }));
  // The balance is taken from the form and not from the `owed` prop, which only supplies the
  // opening value; a figure read later can then replace it for the check and the hint too.
  const { balance, rows, date, note } = form.values;
  // The total must be above 0 and may equal the balance: with 500 owed, 500 can be submitted,
  // while 501 disables submitting and shows the hint.
  const total = sumPayments(rows);
  const payout = { payments: cleanWholesalePaymentRows(rows), date, note: unlessBlank(note) };
  return (
    <WholesaleDialog
      title={joinParts(t('wholesale.agent.payout'), agent.name)}
      submitLabel={joinParts(t('wholesale.agent.pay'), total > 0 && formatRupees(total))}
      canSubmit={total > 0 && total <= balance}
      onSubmit={(id) => wholesaleApi.payout(agent.id, { id, ...payout })}
      source={form.figures(async () => {
        const agents = await readAgain(wholesaleQueries.agents());
        return proposal(stillThere(agents, ({ id }) => id === agent.id).commission.balance);
      })}
      success={(paid) => t('wholesale.agent.payoutSaved', { amount: formatRupees(paid.total), number: paid.number })}
      onClose={onClose}
    >
      <Typography>
        {t('wholesale.agent.balance')}: <b>{formatRupees(balance)}</b>
      </Typography>
      <WholesalePaymentEditor autoFocus {...form.field('rows')} />
      {total > balance && (
        <Hint color="error">{t('wholesale.agent.payoutOver', { amount: formatRupees(balance) })}</Hint>
      )}
      <FieldGrid>
        <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
        <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
      </FieldGrid>
    </WholesaleDialog>
  );
}
