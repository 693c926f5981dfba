import type { PurchaseDetailView, PurchasePreviewRequest } from '@mirvo/domain/api/purchases.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { useMemo, useState } from 'react';
import { ApiError, isOutcomeUnknown } from '#platform/apiError.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { randomUuid } from '#platform/uuid.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { enteredBill, type EnteredBill } from '#topics/suppliers/EnteredBill.tsx';
import { isSame } from '#ui/merge.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { useLocationChoice } from '../entry/fields.tsx';
import { refuseSave } from '../entry/refuseSave.ts';
import { typedGoods } from '../entry/typedGoods.ts';
import { usePreview } from '../entry/usePreview.ts';
import { useSaveShortcut } from '../entry/useSaveShortcut.ts';
import { useSupplierChoice } from '../entry/useSupplierChoice.ts';
import { billTermsOf } from '../grid/billTerms.ts';
import { hasMissingRate, type PurchaseEntryBlock, totalBlockPairs } from '../grid/entryBlocks.ts';
import { refreshPurchasing } from '../purchasing.ts';
import { previewPurchase, type ReceiptStart, receiveDraftQuery, savePurchase } from './api.ts';
import {
  blankReceipt,
  isPaidNow,
  paidNow,
  receiptPreviewRequest,
  receiptSaveRequest,
  type ReceiptValues,
} from './receiptRequest.ts';

export type Receipt = ReturnType<typeof useReceipt>;

export const typedReceipts = typedGoods<ReceiptValues>('receipt');

/** Everything that the goods receipt knows while it is typed, and its save. */
export function useReceipt(start: ReceiptStart, onSaved: (view: PurchaseDetailView, next: ReceiptStart) => void) {
  const { can, special } = useCurrentStaffRights();
  const { orderId } = start;
  const supplier = useSupplierChoice(start.supplierId);
  const location = useLocationChoice(start.locationId);
  const form = useForm(() => blankReceipt(start.date, start.blocks), start.typed);
  const [tried, setTried] = useState(false);
  const [duplicate, setDuplicate] = useState<EnteredBill | null>(null);

  const { values } = form;
  const pairs = totalBlockPairs(values.blocks);
  const rateMissing = hasMissingRate(values.blocks);
  const parties =
    supplier.value && pairs > 0 && !rateMissing
      ? { supplierId: supplier.value.id, locationId: location.value || null, orderId }
      : null;

  const preview = usePreview('preview', parties && receiptPreviewRequest(parties, values), previewPurchase, {
    quietMs: 350,
    staleTime: 30_000,
  });
  const terms = useMemo(() => billTermsOf(preview.trusted, tried), [preview.trusted, tried]);
  const totals = special('seeCost') ? preview.trusted?.totals : undefined;
  const total = totals?.total ?? null;
  const paid = sumPayments(paidNow(values, total));
  const overpaid = total !== null && paid > total;

  const kept = typedReceipts.useKeep(start, { supplierId: supplier.value?.id, locationId: location.value, values });

  /** Whoever saves sooner than the price has come still pays the whole bill. */
  async function totalToPay(request: PurchasePreviewRequest): Promise<number | null> {
    if (!preview.outdated || !isPaidNow(values) || !values.paidWhole) return total;
    const priced = await previewPurchase(request).catch((error: unknown) => {
      throw isOutcomeUnknown(error) ? new ApiError('NOT_SENT', 0) : error;
    });
    return priced.totals.total ?? null;
  }

  const posting = usePosting(
    async ({ allowDuplicateBill, ...to }: NonNullable<typeof parties> & { allowDuplicateBill?: true }) => {
      const toPay = await totalToPay(receiptPreviewRequest(to, values));
      const request = receiptSaveRequest(to, values, toPay, can('stock', 'edit') ? terms.pricing : undefined);
      return kept
        .save((id) => savePurchase({ id, ...request, allowDuplicateBill }))
        .catch((error: unknown) => {
          setDuplicate(enteredBill(error));
          throw error;
        });
    },
    {
      inline: true,
      endsForm: true,
      source:
        orderId === undefined
          ? undefined
          : form.figures(async (known) => {
              const { blocks = [] } = await readAgain(receiveDraftQuery(orderId, special('seeCost')));
              return isSame(blocks.map(dueOf), known.blocks.map(dueOf)) ? {} : { blocks };
            }),
      refresh: refreshPurchasing,
      onSuccess: (view) =>
        onSaved(view, {
          id: randomUuid(),
          supplierId: supplier.value?.id,
          locationId: location.value,
          date: values.date === todayIst() ? undefined : values.date,
        }),
    },
  );

  async function save(allowDuplicateBill?: true) {
    if (!parties || overpaid) return refuseSave(() => setTried(true));
    await posting.run({ ...parties, allowDuplicateBill });
  }
  useSaveShortcut(save);

  /** Where the cursor stands as the page opens. Whoever left it for a sale goes on with the articles. */
  const startsAt: 'supplier' | 'billNo' | 'articles' = !start.supplierId
    ? 'supplier'
    : start.typed
      ? 'articles'
      : 'billNo';

  return {
    orderId,
    startsAt,
    supplier,
    location,
    form,
    pairs,
    rateMissing,
    preview,
    terms,
    totals,
    total,
    paid,
    overpaid,
    tried,
    save,
    saving: posting.busy,
    error: enteredBill(posting.error) ? null : posting.error,
    duplicate,
    closeDuplicate: () => setDuplicate(null),
    kept,
  };
}

/** The pairs of an order that have not come yet. Its articles may change otherwise while they are counted. */
const dueOf = ({ articleId, rows }: PurchaseEntryBlock) => ({
  articleId,
  rows: rows.map(({ colour, qty }) => ({ colour, qty })),
});
