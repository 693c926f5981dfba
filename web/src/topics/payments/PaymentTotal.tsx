import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

export function PaymentTotal({ total }: { total: number }) {
  const t = useT();
  return (
    <Typography>
      {t('common.total')}: <MoneyText value={total} bold />
    </Typography>
  );
}
