import type { Shop } from '@mirvo/domain/api/shop.ts';
import { qrImageDataUrl, upiPayLink } from '@mirvo/domain/qr.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

/** As far as the field that is typed in stays in sight, too. */
function showToCustomer(code: HTMLElement | null) {
  code?.scrollIntoView({ block: 'nearest' });
  if (code) document.activeElement?.scrollIntoView({ block: 'nearest' });
}

/** The code that opens the customer's UPI app ready to pay the amount. Nothing for a shop without a UPI id. */
export function UpiQr({ shop, amount }: { shop: Shop; amount: number }) {
  const t = useT();
  const link = upiPayLink(shop.settings.upiId, shop.name, amount);
  if (!link) return null;
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 2, p: 1.5, borderRadius: 1, bgcolor: 'background.default' }}>
      <img
        // Another amount, as of a split payment, is shown anew.
        key={link}
        ref={showToCustomer}
        src={qrImageDataUrl(link)}
        alt={t('billing.pay.qrAlt')}
        width={132}
        height={132}
        style={{ background: 'white' }}
      />
      <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography color="textSecondary">{t('billing.pay.scan')}</Typography>
        <MoneyText value={amount} bold size={24} />
        <Typography variant="body2" color="textSecondary">
          {shop.settings.upiId}
        </Typography>
      </Box>
    </Box>
  );
}
