/*
 * Shows a wholesale bill's party, transport and payments as cards that all read the same bill
 * view. The party and payment cards only display, while the transport card can also open a dialog
 * that edits the transport details. That dialog starts from the view it was given, saves through
 * the wholesale API, and can read the bill again to get its source values. Rows and text parts
 * that do not apply are passed on as falsy values instead of being branched around in the markup.
 */
import type { TransportDetails, WholesaleBillView } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { PartyCard } from '../kit/recordParts.tsx';
import { compactFields, hasValidPincode } from '../kit/transport.ts';
import { TransportForm, transportRows } from '../kit/TransportForm.tsx';

export function BillPartyCard({ view: { invoice, agentName } }: { view: WholesaleBillView }) {
  const t = useT();
  const { customerId, customer, interState, placeOfSupply, extra } = invoice;
  // Only an inter-state bill that has a place of supply yields text here. Otherwise the expression
  // is falsy and takes its place among the parts given to joinParts.
  const supply = interState && placeOfSupply && `${t('wholesale.bill.pos')} ${stateNamed(placeOfSupply)}`;
  const contact = joinParts(customer.city, customer.phone, customer.gstin, supply);
  const origin = joinParts(
    extra?.salesOrderNo && `${t('wholesale.order.no')} ${extra.salesOrderNo}`,
    extra?.challanNo && `${t('wholesale.challan.no')} ${extra.challanNo}`,
    agentName && `${t('wholesale.agent.one')}: ${agentName}`,
  );
  // A bill may have no customer id, and the card then gets an empty id while still showing the
  // name stored on the invoice.
  return <PartyCard party={{ id: customerId ?? '', name: customer.name }} lines={[contact, origin]} />;
}

export function BillTransportCard({ view, editable }: { view: WholesaleBillView; editable: boolean }) {
  const t = useT();
  const [editing, setEditing] = useState(false);
  // The row count decides both the body and the button: no rows gives the hint and an "add" label,
  // one or more gives the list and an "edit" label.
  const rows = transportRows(view.transport);
  const action = editable && (
    <Button size="small" onClick={() => setEditing(true)}>
      {t(rows.length > 0 ? 'common.edit' : 'wholesale.tr.add')}
    </Button>
  );
  return (
    <SectionCard title={t('wholesale.tr.title')} actions={action}>
      {rows.length > 0 ? <DefinitionList rows={rows} /> : <Hint>{t('wholesale.tr.none')}</Hint>}
      {editing && <TransportDialog view={view} onClose={() => setEditing(false)} />}
    </SectionCard>
  );
}

/**
 * Mounted only while the card is in editing mode, so each opening builds a new form from the
 * transport details in the current view, and closing drops unsaved input.
 */
function TransportDialog({ view: { invoice, transport }, onClose }: { view: WholesaleBillView; onClose: () => void }) {
  const t = useT();
  // The details sit under the single key `edited`, so the form handles them as one value. The
  // record source below must return the same shape, with the same empty object when the bill has
  // no transport. On submit the fields pass through compactFields, and an empty object is sent if
  // that gives nothing.
  const form = useForm<{ edited: TransportDetails }>({ edited: transport ?? {} });
  const { edited } = form.values;
  return (
    <WholesaleDialog
      title={t('wholesale.tr.title')}
      maxWidth="md"
      canSubmit={hasValidPincode(edited)}
      onSubmit={() => wholesaleApi.transport(invoice.id, compactFields(edited) ?? {})}
      source={form.record(async () => ({
        edited: (await readAgain(wholesaleQueries.billView(invoice.id))).transport ?? {},
      }))}
      success={t('common.saved')}
      onClose={onClose}
    >
      <TransportForm autoFocus eway value={edited} onChange={form.field('edited').onChange} />
    </WholesaleDialog>
  );
}

export function BillPaymentCard({ view: { payments, credit } }: { view: WholesaleBillView }) {
  const t = useT();
  // UDHAAR entries are left out because the credit part of the bill gets its own rows from
  // `credit`; keeping them would list that amount twice.
  const paid = payments
    .filter(({ mode }) => mode !== 'UDHAAR')
    .map(({ mode, amount }): DefinitionRow => [translateCodeOrWords('wholesale.pay.mode', mode), formatRupees(amount)]);
  // Controls the credit amount and due date rows. The still-due row has a wider test: with a
  // credit amount of 0 and 500 outstanding, the first two rows drop out but the still-due row
  // remains. The party's overall due is shown in every case.
  const onCredit = credit.amount !== 0;
  return (
    <SectionCard title={t('wholesale.pay.title')}>
      <DefinitionList
        figures
        rows={[
          ...paid,
          onCredit && [t('wholesale.pay.onCredit'), formatRupees(credit.amount)],
          onCredit && [t('wholesale.dueDate'), formatDate(credit.dueDate)],
          (onCredit || credit.outstanding > 0) && [t('wholesale.bill.stillDue'), formatRupees(credit.outstanding)],
          [t('wholesale.bill.partyDue'), formatRupees(credit.partyOutstanding)],
        ]}
      />
    </SectionCard>
  );
}
