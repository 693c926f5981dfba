/*
 * Shows lost sales under three tabs: the log, a buying guide, and the sizes that are back in
 * stock. The chosen tab goes through `useAddressChoice`, while the date range and the log's filter
 * are held here and handed down, so they outlive a change of tab. Log and guide share the one
 * range. The note dialog is mounted only while it is open, so each opening starts with a blank
 * form.
 */
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useMakeWhatsAppSender } from '#topics/whatsapp/sending.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { FilterChips } from '#ui/FilterChips.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { useForm } from '#ui/useForm.ts';
import { sizeBackQuery, type LostSaleState } from './api.ts';
import { BuyingGuide } from './BuyingGuide.tsx';
import { LostSaleLog, SizeBackList } from './LostSaleLists.tsx';
import { LostSaleNoteDialog } from './LostSaleNoteDialog.tsx';

const TABS = ['log', 'guide', 'back'] as const;

export function LostSalesPage() {
  const t = useT();
  // One right governs both noting a sale here and the actions that the log and the size-back list
  // offer.
  const mayAct = useCurrentStaffRights().can('billing', 'create');
  const [tab, setTab] = useAddressChoice('tab', TABS, 'log');
  const logFilter = useForm<LostSaleState>({ status: '', reason: '' });
  // Both ends count: 89 days ago through today is 90 days for the guide, and 29 days ago through
  // today is 30 days for the other tabs.
  const [range, setRange] = useDateRange(() => ({ from: daysAgoIst(tab === 'guide' ? 89 : 29), to: todayIst() }));
  const [noting, setNoting] = useState(false);
  const whatsApp = useMakeWhatsAppSender();
  // Read on every tab, not just 'back', because the chip shows the count before that tab is
  // opened. It is undefined until the answer arrives; that and 0 both end up as null below, so no
  // number is shown.
  const backCount = useQuery(sizeBackQuery).data?.length;
  useInvalidateOnSocketEvents({ 'stock.changed': [sizeBackQuery.queryKey] });

  return (
    <>
      <PageHeader
        title={t('crm.lost.title')}
        subtitle={t('crm.lost.sub')}
        actions={mayAct && <AddButton label={t('crm.lost.add')} variant="contained" onClick={() => setNoting(true)} />}
      />
      <FilterChips
        value={tab}
        onChange={setTab}
        options={TABS.map((value) => ({
          value,
          label: t(`crm.lost.tab.${value}`),
          count: (value === 'back' && backCount) || null,
        }))}
      />
      {tab === 'log' && <LostSaleLog filter={logFilter} range={range} onRangeChange={setRange} mayAct={mayAct} />}
      {tab === 'guide' && <BuyingGuide range={range} onRangeChange={setRange} />}
      {tab === 'back' && <SizeBackList mayAct={mayAct} send={whatsApp.send} />}
      {noting && <LostSaleNoteDialog onClose={() => setNoting(false)} />}
      {whatsApp.dialog}
    </>
  );
}
