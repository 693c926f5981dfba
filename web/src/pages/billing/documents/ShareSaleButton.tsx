/*
 * Fits a bill or an estimate to the WhatsApp share button: the message's parameters, and a
 * reference to the document it is about. A missing customer or shop name goes in as an empty
 * string, since both may be absent.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { WhatsAppShareButton } from '#topics/whatsapp/WhatsAppShareButton.tsx';

interface Props {
  kind: 'BILL' | 'ESTIMATE';
  id: string;
  number: string;
  total: number;
  customerId?: string | null;
  customerName?: string | null;
  phone?: string | null;
}

export function ShareSaleButton({ kind, id, number, total, customerId, customerName, phone }: Props) {
  const shop = useShopOrSnapshot();
  return (
    <WhatsAppShareButton
      template={kind}
      params={{ name: customerName ?? '', shop: shop?.name ?? '', number, amount: formatRupees(total) }}
      refType={kind === 'BILL' ? 'invoice' : 'estimate'}
      refId={id}
      customerId={customerId}
      phone={phone}
    />
  );
}
