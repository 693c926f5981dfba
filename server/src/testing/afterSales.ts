import { randomUUID } from 'node:crypto';
import type { Claim, ClaimView, NewClaimRequest, SavedClaim } from '@mirvo/domain/api/claims.ts';
import type { CreditNoteView } from '@mirvo/domain/api/creditNotes.ts';
import type { CommitExchangeRequest, ExchangePreview, ExchangeResult, ReturnLine } from '@mirvo/domain/api/exchange.ts';
import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { ApiClient } from './apiClient.ts';

/** The body of a return: one good pair of the bill's first line, refunded, unless told otherwise. */
export function returnOf(
  bill: InvoiceView | null,
  line: Partial<ReturnLine> = {},
  fields: Partial<CommitExchangeRequest> = {},
): CommitExchangeRequest {
  return {
    id: randomUUID(),
    newInvoiceId: randomUUID(),
    invoiceId: bill?.invoice.id,
    returns: [{ invoiceLineId: bill?.lines[0]?.id, qty: 1, condition: 'RESALEABLE', reason: 'SIZE', ...line }],
    newLines: [],
    settle: 'REFUND',
    ...fields,
  };
}

/**
 * Books it, with the difference in exact cash either way unless the request names its own rows. Answers the note and
 * the new bill as their pages show them.
 */
export async function bookExchange(api: ApiClient, request: CommitExchangeRequest) {
  const { toPay, refund } = (await api.post<ExchangePreview>('/aftersales/preview', request)).settlement;
  const cash = (amount: number) => (amount > 0 ? [{ mode: 'CASH', amount }] : []);
  const body = { payments: cash(toPay), refund: cash(refund), ...request };
  const booked = await api.post<ExchangeResult>('/aftersales/exchange', body);
  const { creditNote } = await api.get<CreditNoteView>(`/aftersales/credit-notes/${booked.creditNote.id}`);
  const bill = booked.exchange?.invoice;
  return { creditNote, exchange: bill ? await api.get<InvoiceView>(`/sales/invoices/${bill.id}`) : null };
}

/** A claim on the bill's first line. */
export async function addClaim(
  api: ApiClient,
  bill: InvoiceView | null,
  fields: Partial<NewClaimRequest> = {},
): Promise<Claim> {
  const sale = { invoiceId: bill?.invoice.id, invoiceLineId: bill?.lines[0]?.id };
  const body = { id: randomUUID(), defectType: 'SOLE_DETACH', ...sale, ...fields };
  const { claim } = await api.post<{ claim: SavedClaim }>('/claims', body);
  return (await api.get<ClaimView>(`/claims/${claim.id}`)).claim;
}
