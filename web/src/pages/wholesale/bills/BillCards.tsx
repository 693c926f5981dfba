import type { TransportDetails, WholesaleBillView } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { wholesaleApi } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { PartyCard } from '../kit/recordParts.tsx';
import { compactFields, hasValidPincode } from '../kit/transport.ts';
import { TransportForm, transportRows } from '../kit/TransportForm.tsx';

export function BillPartyCard({ view: { invoice, agentName } }: { view: WholesaleBillView }) {
  const t = useT();
  const { customerId, customer, interState, placeOfSupply, extra } = invoice;
  const supply = interState && placeOfSupply && `${t('wholesale.bill.pos')} ${stateNamed(placeOfSupply)}`;
  const contact = joinParts(customer.city, customer.phone, customer.gstin, supply);
  const origin = joinParts(
    extra?.salesOrderNo && `${t('wholesale.order.no')} ${extra.salesOrderNo}`,
    extra?.challanNo && `${t('wholesale.challan.no')} ${extra.challanNo}`,
    agentName && `${t('wholesale.agent.one')}: ${agentName}`,
  );
  return <PartyCard party={{ id: customerId ?? '', name: customer.name }} lines={[contact, origin]} />;
}

export function BillTransportCard({ view, editable }: { view: WholesaleBillView; editable: boolean }) {
  const t = useT();
  const [edited, setEdited] = useState<TransportDetails | null>(null);
  const rows = transportRows(view.transport);
  const action = editable && (
    <Button size="small" onClick={() => setEdited(view.transport ?? {})}>
      {t(rows.length > 0 ? 'common.edit' : 'wholesale.tr.add')}
    </Button>
  );
  return (
    <SectionCard title={t('wholesale.tr.title')} actions={action}>
      {rows.length > 0 ? <DefinitionList rows={rows} /> : <Hint>{t('wholesale.tr.none')}</Hint>}
      {edited && (
        <WholesaleDialog
          title={t('wholesale.tr.title')}
          maxWidth="md"
          canSubmit={hasValidPincode(edited)}
          onSubmit={() => wholesaleApi.transport(view.invoice.id, compactFields(edited) ?? {})}
          success={t('common.saved')}
          onClose={() => setEdited(null)}
        >
          <TransportForm eway value={edited} onChange={setEdited} />
        </WholesaleDialog>
      )}
    </SectionCard>
  );
}

export function BillPaymentCard({ view: { payments, credit } }: { view: WholesaleBillView }) {
  const t = useT();
  const paid = payments
    .filter(({ mode }) => mode !== 'UDHAAR')
    .map(({ mode, amount }): DefinitionRow => [translateCodeOrWords('wholesale.pay.mode', mode), formatRupees(amount)]);
  const onCredit = credit.amount !== 0;
  return (
    <SectionCard title={t('wholesale.pay.title')}>
      <DefinitionList
        figures
        rows={[
          ...paid,
          onCredit && [t('wholesale.pay.onCredit'), formatRupees(credit.amount)],
          onCredit && [t('wholesale.dueDate'), formatDate(credit.dueDate)],
          onCredit && [t('wholesale.bill.stillDue'), formatRupees(credit.outstanding)],
          [t('wholesale.bill.partyDue'), formatRupees(credit.partyOutstanding)],
        ]}
      />
    </SectionCard>
  );
}
