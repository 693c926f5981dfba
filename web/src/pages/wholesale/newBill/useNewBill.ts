import type { SavedBill, TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLocation, useNavigate, type Location } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { joinParts } from '#ui/format.ts';
import { unlessBlank } from '#ui/typedText.ts';
import { usePosting } from '#ui/usePosting.ts';
import { WHOLESALE_AND_STOCK, wholesaleApi, wholesaleQueries } from '../api.ts';
import { entryDraft } from '../entry/entryDraft.ts';
import type { ChosenParty } from '../entry/perParty.tsx';
import { usePartyEntry, useWholesalePreview } from '../entry/usePartyEntry.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { newWholesalePaymentRow } from '../kit/paymentRows.ts';
import { compactFields, hasValidPincode } from '../kit/transport.ts';
import { splitBillPayment, type PaymentChoice } from './billPayment.ts';
import { usePackedGoods } from './usePackedGoods.ts';

interface BillForm extends PaymentChoice {
  charges: number | null;
  chargesGstBp: number;
  transport: TransportDetails;
  /** Empty while the party's usual days apply. */
  dueDate: string;
  notes: string;
}

const NOTHING_HELD = { ADVANCE: 0, CREDIT_NOTE: 0 };

const emptyForm = (chargesGstBp = 0): BillForm => ({
  charges: null,
  chargesGstBp,
  transport: {},
  terms: 'credit',
  rows: [newWholesalePaymentRow()],
  paidWhole: true,
  useAdvance: false,
  dueDate: '',
  notes: '',
});

export const newBillDraft = entryDraft<BillForm>('bill');

/** Everything that the new-bill screen knows. It prices nothing itself: the total it saves is the preview's. */
export function useNewBill(chosen: ChosenParty) {
  const { credit } = useWholesaleRights();
  const threshold = useCurrentShop().data?.settings.wholesale.ewayThresholdPaise;
  const navigate = useNavigate();
  const { state: last }: Location<{ chargesGstBp: number } | null> = useLocation();
  const { typed, empty, form, entry } = usePartyEntry(newBillDraft, chosen, () => emptyForm(last?.chargesGstBp));
  const { customerId } = entry.request;
  const packed = usePackedGoods(customerId, typed);
  const [savedId, setSavedId] = useState<string | null>(null);
  const { cartons, lots } = packed;
  const partyId = savedId ? '' : customerId;
  const save = newBillDraft.useKeep(
    { ...typed, partyId, blocks: entry.blocks, form: form.values, cartons, lots },
    empty,
  );
  const { charges, chargesGstBp, transport, dueDate, notes } = form.values;

  const lines = customerId ? [...entry.request.lines, ...packed.lines] : [];
  const request = { customerId, lines, ...(charges ? { charges, chargesGstBp } : {}) };
  const saving = usePosting((_: void, id) => saveWholesaleBill(id), {
    inline: true,
    endsForm: true,
    refresh: WHOLESALE_AND_STOCK,
    onSuccess: ({ invoice }) => setSavedId(invoice.id),
  });
  const pricing = useWholesalePreview(request, saving.busy || savedId !== null);
  const { preview } = pricing;
  // What refuses these goods may be their own bill, whose answer was lost.
  const sentId = pricing.error ? newBillDraft.of(customerId)?.id : undefined;
  const booked = useQuery({ ...wholesaleQueries.billView(sentId ?? ''), enabled: Boolean(sentId) }).data?.invoice;
  const money = splitBillPayment(form.values, preview?.totals.total ?? 0, preview?.customer.balances ?? NOTHING_HELD);

  function saveWholesaleBill(formId: string): Promise<SavedBill> {
    const bill = {
      ...request,
      payments: money.payments,
      dueDate: (money.onCredit > 0 && dueDate) || undefined,
      notes: unlessBlank(notes),
      transport: compactFields(transport),
      expectTotal: money.total,
    };
    return save(formId, (id) => wholesaleApi.bill({ id, ...bill }));
  }

  return {
    entry,
    packed,
    form,
    hasLines: lines.length > 0,
    ...pricing,
    error: booked
      ? new ApiError('ID_CONFLICT', 409, { saved: joinParts(booked.number, formatRupees(booked.total)) })
      : pricing.error,
    money,
    /** The threshold, once the bill has crossed it. */
    ewayAbove: threshold && money.total > threshold ? threshold : null,
    saving,
    canSave:
      preview !== undefined &&
      !pricing.error &&
      money.paid <= money.total &&
      hasValidPincode(transport) &&
      (money.onCredit === 0 || credit),
    savedId,
    /** The next bill begins empty, but for the GST rate that the shop's freight bears. */
    startAnother: () => navigate('/wholesale/invoices/new', { replace: true, state: { chargesGstBp } }),
  };
}

export type NewBill = ReturnType<typeof useNewBill>;
