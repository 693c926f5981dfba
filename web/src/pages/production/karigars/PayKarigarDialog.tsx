import type { KarigarDetail } from '@mirvo/domain/api/production/karigars.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useState } from 'react';
import { ApiError } from '#platform/apiError.ts';
import type { IdempotencyKey } from '#platform/idempotency.ts';
import { useT } from '#platform/messages.ts';
import { plainText } from '#platform/plainText.ts';
import { readAgain } from '#platform/readAgain.ts';
import { type MoneyIn, MoneyInDialog } from '#topics/payments/MoneyInDialog.tsx';
import { karigarLedgerName } from '#topics/print/production/texts.ts';
import { useShownFigures } from '#ui/shownFigures.ts';
import { karigarQuery, payKarigar, statementQuery } from '../api.ts';
import { KarigarBalanceChip } from '../kit/chips.tsx';
import { productionErrorText } from '../kit/failures.tsx';
import { SAVING } from '../kit/saving.tsx';

export type SentPayment = Pick<MoneyIn, 'id' | 'date'>;

interface Props {
  kind: 'payment' | 'advance';
  detail: KarigarDetail;
  idempotencyKey: IdempotencyKey;
  /** What an earlier dialog sent and got no answer for. */
  unanswered: SentPayment | null;
  onSent: (payment: SentPayment | null) => void;
  onClose: () => void;
}

export function PayKarigarDialog({ kind, detail, idempotencyKey, unanswered, onSent, onClose }: Props) {
  const t = useT();
  const { karigar, balance } = detail;
  const [earlier, setEarlier] = useState(unanswered);
  const source = useShownFigures(karigarQuery(karigar.id), (now) => now.balance);
  // What an earlier attempt has done to the balance is told of in words.
  const [looksAgain] = useState(kind === 'advance' && !unanswered);

  /** Under the one id that both dialogs share, the server would take another payment of the same amount for this one. */
  async function tellOfEarlier({ id, date = todayIst() }: SentPayment) {
    const { entries } = await readAgain(statementQuery(karigar.id, { from: date, to: todayIst() }));
    setEarlier(null);
    const saved = entries.find(({ paymentId }) => paymentId === id);
    if (!saved) return;
    const [what, amount] = [karigarLedgerName(saved.type), formatRupees(Math.abs(saved.amount))];
    throw new ApiError('ID_CONFLICT', 409, { saved: t('production.pay.savedEarlier', { what, amount }) });
  }

  async function pay(money: MoneyIn) {
    if (earlier) await tellOfEarlier(earlier);
    onSent(money);
    await payKarigar(karigar.id, { ...money, kind: kind === 'payment' ? 'PAYMENT' : 'ADVANCE' });
    onSent(null);
  }

  return (
    <MoneyInDialog
      {...SAVING}
      errorText={(error) =>
        (error instanceof ApiError && plainText(error.details?.saved)) || productionErrorText(error)
      }
      idempotencyKey={idempotencyKey}
      withDate
      title={t(`production.pay.${kind}Title`)}
      subtitle={karigar.name}
      info={
        <div>
          {t('production.karigars.balanceNow')}: <KarigarBalanceChip balance={balance} />
        </div>
      }
      suggested={kind === 'payment' ? balance : null}
      suggestedNow={
        kind === 'payment' ? async () => (await readAgain(karigarQuery(karigar.id))).balance ?? null : undefined
      }
      source={looksAgain ? source : undefined}
      confirmLabel={t(`production.pay.${kind}Save`)}
      onSubmit={pay}
      success={t(`production.pay.${kind}Done`)}
      onClose={onClose}
    />
  );
}
