import { randomUUID } from 'node:crypto';
import type { Claim, ClaimView, NewClaimRequest } from '@mirvo/domain/api/claims.ts';
import type { CommitExchangeRequest, ExchangePreview, ExchangeResult, ReturnLine } from '@mirvo/domain/api/exchange.ts';
import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { ApiClient } from './apiClient.ts';

/** The body of a return: one good pair of the bill's first line, refunded, unless told otherwise. */
export function returnOf(
  bill: SavedInvoice | null,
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

/** Books it, with the difference in exact cash either way unless the request names its own rows. */
export async function bookExchange(api: ApiClient, request: CommitExchangeRequest): Promise<ExchangeResult> {
  const { toPay, refund } = (await api.post<ExchangePreview>('/aftersales/preview', request)).settlement;
  const cash = (amount: number) => (amount > 0 ? [{ mode: 'CASH', amount }] : []);
  return api.post('/aftersales/exchange', { payments: cash(toPay), refund: cash(refund), ...request });
}

/** A claim on the bill's first line. */
export async function addClaim(
  api: ApiClient,
  bill: SavedInvoice | null,
  fields: Partial<NewClaimRequest> = {},
): Promise<Claim> {
  const sale = { invoiceId: bill?.invoice.id, invoiceLineId: bill?.lines[0]?.id };
  return (await api.post<ClaimView>('/claims', { id: randomUUID(), defectType: 'SOLE_DETACH', ...sale, ...fields }))
    .claim;
}
