/*
 * Books a payment or an advance to a karigar through the shared money dialog. Both kinds show the
 * balance from `detail`, but a payment suggests it as the amount and can read it afresh, while an
 * advance suggests nothing and passes the shown figures as `source`.
 */
import type { KarigarDetail } from '@mirvo/domain/api/production/karigars.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { MoneyInDialog } from '#topics/payments/MoneyInDialog.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { karigarQuery, payKarigar } from '../api.ts';
import { KarigarBalanceChip } from '../kit/chips.tsx';
import { SAVING } from '../kit/saving.tsx';

interface Props {
  kind: 'payment' | 'advance';
  detail: KarigarDetail;
  onClose: () => void;
}

export function PayKarigarDialog({ kind, detail, onClose }: Props) {
  const t = useT();
  const { karigar, balance } = detail;
  // Called for both kinds, because a hook must not depend on a condition; a payment simply does
  // not pass the result on.
  const source = useShownFigures(karigarQuery(karigar.id), (now) => now.balance);

  // A payment's `suggestedNow` reads the karigar again instead of using `detail`, whose balance
  // may have aged while the dialog was open. A missing balance becomes null, meaning no
  // suggestion.
  return (
    <MoneyInDialog
      {...SAVING}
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
      source={kind === 'advance' ? source : undefined}
      confirmLabel={t(`production.pay.${kind}Save`)}
      onSubmit={(money) => payKarigar(karigar.id, { ...money, kind: kind === 'payment' ? 'PAYMENT' : 'ADVANCE' })}
      success={t(`production.pay.${kind}Done`)}
      onClose={onClose}
    />
  );
}
