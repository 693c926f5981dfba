/*
 * Switches between loyalty points and gift vouchers, starting with points. Only the chosen tab is
 * mounted, so a customer picked under points is forgotten on switching.
 */
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { GiftVouchersTab } from './GiftVouchersTab.tsx';
import { LoyaltyPointsTab } from './LoyaltyPointsTab.tsx';

export function LoyaltyPage() {
  const t = useT();
  const [tab, setTab] = useState<'points' | 'vouchers'>('points');
  // Listens at page level, so a voucher change also reaches cached lists and single vouchers while
  // the points tab is showing.
  useInvalidateOnSocketEvents({ 'voucher.changed': [['vouchers']] });
  return (
    <>
      <PageHeader title={t('offers.loyalty.title')} subtitle={t('offers.loyalty.sub')} />
      <TabBar
        value={tab}
        onChange={setTab}
        options={[
          { value: 'points', label: t('offers.loyalty.tabPoints') },
          { value: 'vouchers', label: t('offers.loyalty.tabVouchers') },
        ]}
      />
      {tab === 'points' ? <LoyaltyPointsTab /> : <GiftVouchersTab />}
    </>
  );
}
