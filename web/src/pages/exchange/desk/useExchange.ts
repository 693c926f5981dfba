/*
 * Drives the exchange desk: the chosen pairs and settlement choices become a request, the
 * debounced request is priced by a preview query, and only a preview that belongs to the present
 * request may be confirmed. commitExchange gathers the money fields from that preview and hands
 * them to posting, which calls post. An attempt whose outcome stayed unknown is kept in a ref, so
 * that the same contents can be posted again when a later preview is refused for pairs that have
 * already come back.
 */
import type { CommitExchangeRequest } from '@mirvo/domain/api/exchange.ts';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { useDebounceValue } from '#platform/debounce.ts';
import { useHoldIdempotencyKey } from '#platform/idempotency.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { tellTotalPending } from '#platform/toast.ts';
import type { SavedExchange } from '#topics/offline/saveInvoice.ts';
import { unlessBlank } from '#ui/typedText.ts';
import { mayHideFields } from '#ui/unreadFields.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { CHANGED_BY_CREDIT_NOTES, exchangePreviewQuery, postExchange } from '../api.ts';
import { exchangeNoteOf, exchangeRequestOf, type PendingExchange } from './pendingExchange.ts';
import { FIRST_CHOICES, moneyFields, settleChoice, type SplitPayment } from './settlement.ts';

const PREVIEW_PAUSE_MS = 120;

type ExchangeContents = Omit<CommitExchangeRequest, 'id'>;
export type Exchange = ReturnType<typeof useExchange>;

/** One exchange from its first pair to its posting. The server does the arithmetic; this decides when it may be confirmed. */
export function useExchange(start: PendingExchange, onBooked: (result: SavedExchange) => void) {
  const [pending, edit] = useState(start);
  const choices = useForm(FIRST_CHOICES);
  const { customer, payMode, split, dueDate, notes } = choices.values;
  const shop = useCurrentShop().data;
  const { can } = useCurrentStaffRights();

  const refundAllowed = shop?.settings.refundAllowed ?? false;
  const customerKnown = Boolean(pending.bill?.invoice.customer ?? customer);
  const settle = settleChoice(choices.values.settle, refundAllowed, customerKnown);
  // Memoised because isCurrent compares asked with request by identity: a new object on each
  // render would look like a changed exchange.
  const request = useMemo(() => exchangeRequestOf(pending, settle, customer?.id), [pending, settle, customer]);
  const asked = useDebounceValue(request, PREVIEW_PAUSE_MS);
  const previewing = useQuery(exchangePreviewQuery(asked));
  // asked lags by the pause of 120 ms, so testing request as well hides the old figures at once
  // when the exchange is emptied.
  const preview = request && asked ? previewing.data : undefined;
  const isCurrent = preview !== undefined && asked === request && !previewing.isFetching && !previewing.isError;

  const toPay = preview?.settlement.toPay ?? 0;
  const isSplitting = split && toPay > 0;
  const isQuickUdhaar = !split && toPay > 0 && payMode === 'UDHAAR';
  const isCustomerMissing = Boolean(preview?.settlement.needsCustomer) && !customerKnown;
  const shortages = preview?.exchange?.shortages ?? [];
  const mayNotBill = pending.taken.length > 0 && !can('billing', 'create');

  // Held until it is reset, so a repeated commit names the same new invoice. It is sent only when
  // pairs are taken, and an ID_CONFLICT drops it.
  const newInvoiceId = useHoldIdempotencyKey();
  const unanswered = useRef<ExchangeContents | null>(null);
  async function post(contents: ExchangeContents, id: string): Promise<SavedExchange> {
    const note = exchangeNoteOf(pending, customer, contents);
    try {
      const result = await postExchange({ ...contents, id }, shop?.invoicePrefix ?? '', note);
      // Only the very object kept from the unanswered attempt counts as earlier; commitExchange
      // builds a new one each time, even for equal values.
      return contents === unanswered.current ? { ...result, earlier: true } : result;
    } catch (error) {
      // Any other refusal is a definite answer, so nothing is left to find out and the ref is
      // cleared.
      unanswered.current = isOutcomeUnknown(error) || isApiErrorCode(error, 'SAVE_UNANSWERED') ? contents : null;
      if (isApiErrorCode(error, 'ID_CONFLICT')) newInvoiceId.reset();
      // The figures on the screen are out of date, and confirming them again would fail in the same way.
      if (isApiErrorCode(error, 'TOTAL_MISMATCH', 'PAYMENT_MISMATCH', 'REFUND_MISMATCH')) void previewing.refetch();
      throw error;
    }
  }
  const posting = usePosting(post, {
    inline: true,
    endsForm: true,
    reportRefusal: true,
    refresh: CHANGED_BY_CREDIT_NOTES,
    onSuccess: onBooked,
  });

  // Changed since, the exchange asks for pairs that have come back already: most likely with the unanswered attempt.
  const findOut = useEffectEvent(() => unanswered.current && void posting.run(unanswered.current));
  // The effect event reads the latest posting and ref without being a dependency, so the effect
  // follows changes of the preview's error and not each render.
  useEffect(() => {
    if (isApiErrorCode(previewing.error, 'RETURN_QTY_EXCEEDS')) findOut();
  }, [previewing.error]);

  // Only the quick path is tested here: with a split, the payment dialog hands over its own due
  // date.
  const isUdhaarIncomplete = isQuickUdhaar && (!customerKnown || !dueDate);
  const canCommit =
    isCurrent && !posting.busy && !isCustomerMissing && !isUdhaarIncomplete && shortages.length === 0 && !mayNotBill;

  const isPending = request !== null && !isCurrent && !previewing.isError && !posting.busy;

  /** While the payment is being split, only the payment dialog commits. */
  function commitExchange(payment?: SplitPayment): void {
    // A press that comes too early is answered with a notice; the next line then stops it, as
    // isPending rules out canCommit.
    if (isPending) tellTotalPending();
    if (!canCommit || !request || (isSplitting && !payment)) return;
    // Told beside the figures, it would still stand there once the pair has come.
    if (!mayHideFields()) return;
    void posting.run({
      ...request,
      ...moneyFields(preview, choices.values, payment),
      newInvoiceId: request.newLines.length > 0 ? newInvoiceId.get() : undefined,
      notes: unlessBlank(notes),
    });
  }

  return {
    pending,
    edit,
    choices,
    shop,
    settle,
    refundAllowed,
    customerKnown,
    returnsValid: request !== null,
    locationId: preview?.locationId ?? pending.bill?.invoice.locationId,
    preview,
    previewing,
    isCurrent,
    isSplitting,
    isQuickUdhaar,
    isCustomerMissing,
    shortages,
    mayNotBill,
    posting,
    canCommit,
    isPending,
    commitExchange,
  };
}
