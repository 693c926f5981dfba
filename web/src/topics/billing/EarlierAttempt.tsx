import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import { tOr, useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';

interface Props {
  pairs: number;
  payments: { mode: string; amount: number }[];
  /** It went out a moment ago, and nothing can have been changed since. */
  justSent?: boolean;
}

/** For a bill that stands as an earlier attempt sent it, and need not be the one that the cashier has just made. */
export function EarlierAttempt({ pairs, payments, justSent = false }: Props) {
  const t = useT();
  const paid = payments.map(({ mode, amount }) => `${tOr(`billing.tender.${mode}`, mode)} ${formatRupees(amount)}`);
  return (
    <Alert severity="info">
      <b>{joinParts(t('footwear.pairs', { count: pairs }), ...paid)}</b>
      {!justSent && (
        <>
          <br />
          {t('billing.done.earlier')}
        </>
      )}
    </Alert>
  );
}
