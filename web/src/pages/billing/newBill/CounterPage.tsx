import { useT } from '#platform/messages.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { LineOffNotice } from '#ui/LineOffNotice.tsx';
import { NewBillPage } from './NewBillPage.tsx';

/** The counter of a shop that sells at retail. A cart that was left open stays on the device. */
export function CounterPage() {
  const t = useT();
  const shop = useShopOrSnapshot();
  if (shop && !shop.settings.lines.retail)
    return <LineOffNotice title={t('billing.lineOff.title')} sub={t('billing.lineOff.sub')} />;
  return <NewBillPage />;
}
