import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

/** What has been taken already: somebody else may have entered the same money. */
export function HeldAdvance({ amount }: { amount: number }) {
  const t = useT();
  return (
    amount > 0 && (
      <Typography>
        {t('customers.acc.ADVANCE')}: <MoneyText value={amount} bold />
      </Typography>
    )
  );
}
