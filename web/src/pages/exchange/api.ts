import type {
  ArticleReturns,
  CreditNoteList,
  CreditNotePrintView,
  CreditNoteView,
  CreditSettlement,
  ReturnRegister,
  ReturnRegisterFilter,
  ReturnReportRange,
  SalesmanReturns,
} from '@mirvo/domain/api/creditNotes.ts';
import type {
  CommitExchangeRequest,
  ExchangePreview,
  ExchangeRequest,
  ExchangeResult,
  FoundBills,
  ReturnableBill,
} from '@mirvo/domain/api/exchange.ts';
import { keepPreviousData, queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { pageParams } from '#platform/paging.ts';
import { path } from '#platform/path.ts';
import { PAIR_IN_HAND } from '#platform/transport.ts';
import type { ExchangeNote } from '#topics/offline/outboxEntry.ts';
import { type SavedExchange, saveExchange } from '#topics/offline/saveInvoice.ts';

export const CREDIT_NOTE_LISTS = ['aftersales', 'credit-notes'] as const;
export const CREDIT_NOTE_VIEWS = ['aftersales', 'credit-note'] as const;
const REPORTS = ['aftersales', 'rep'] as const;

/** What a credit note changes. The desk's preview is left alone: once it is booked, the server would refuse it. */
export const CHANGED_BY_CREDIT_NOTES = [
  CREDIT_NOTE_LISTS,
  CREDIT_NOTE_VIEWS,
  REPORTS,
  ...['invoices', 'sales', 'article', 'articles', 'stock', 'customers'].map((key) => [key]),
];

export type BillSearchForm = { number: string } | { code: string } | { mobile: string };

export const findBills = (form: BillSearchForm) =>
  apiGet<FoundBills>('/aftersales/find', { ...form, limit: 12 }, PAIR_IN_HAND);

export const returnableBillQuery = (id: string | null) =>
  queryOptions({
    queryKey: ['aftersales', 'bill', id],
    queryFn: id ? () => apiGet<ReturnableBill>(path`/aftersales/bills/${id}`) : skipToken,
    retry: false,
    gcTime: 0,
  });

/** Never fetched again by itself: a posting whose answer was lost must stay open to being confirmed once more. */
export const exchangePreviewQuery = (request: ExchangeRequest | null) =>
  queryOptions({
    queryKey: ['aftersales', 'preview', request],
    queryFn: request ? () => apiPost<ExchangePreview>('/aftersales/preview', request) : skipToken,
    placeholderData: keepPreviousData,
    staleTime: 0,
    gcTime: 0,
    retry: false,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });

export const postExchange = async (
  request: CommitExchangeRequest,
  billPrefix: string,
  note: ExchangeNote,
): Promise<SavedExchange> =>
  request.newInvoiceId
    ? saveExchange(request, request.newInvoiceId, billPrefix, note)
    : { ...(await apiPost<ExchangeResult>('/aftersales/exchange', request)), sent: request };

export const CREDIT_NOTE_VIEW_CHOICES = ['ALL', 'UNUSED', 'CANCELLED'] as const;

export interface CreditNoteFilter extends ReturnReportRange {
  q: string;
  show: (typeof CREDIT_NOTE_VIEW_CHOICES)[number];
  page: number;
}

const fetchCreditNotes = (params: object) => apiGet<CreditNoteList>('/aftersales/credit-notes', params);

/** Each with the balance that is still to spend. The server cannot filter by it, so every page of the range is read. */
async function fetchNotesWithBalance(filter: Omit<CreditNoteFilter, 'show'>): Promise<CreditNoteList> {
  const pageSize = 200;
  const active = { ...filter, status: 'ACTIVE' };
  const fetchPage = (page: number) => fetchCreditNotes(pageParams({ ...active, page }, pageSize));
  const { rows, total, sums } = await fetchPage(1);
  for (let page = 2; (page - 1) * pageSize < total; page++) rows.push(...(await fetchPage(page)).rows);
  // A note made meanwhile pushes another onto the next page, where it is read a second time.
  const notes = [...new Map(rows.map((note) => [note.id, note])).values()]
    .map((note) => ({ ...note, balanceAmount: note.balanceLeft ?? note.balanceAmount }))
    .filter((note) => note.balanceAmount > 0);
  return { rows: notes, total: notes.length, sums };
}

export const creditNoteListQuery = ({ show, ...filter }: CreditNoteFilter) =>
  queryOptions({
    queryKey: [...CREDIT_NOTE_LISTS, { show, ...filter }],
    queryFn: () =>
      show === 'UNUSED'
        ? fetchNotesWithBalance(filter)
        : fetchCreditNotes({ ...pageParams(filter), status: show === 'ALL' ? undefined : show }),
    placeholderData: keepPreviousData,
  });

export const creditNoteQuery = (id: string) =>
  queryOptions({
    queryKey: [...CREDIT_NOTE_VIEWS, id],
    queryFn: () => apiGet<CreditNoteView>(path`/aftersales/credit-notes/${id}`),
  });

/** The server counts recorded prints: every one after the first is a duplicate. */
export const fetchCreditNotePrintView = (id: string, record: boolean) =>
  apiGet<CreditNotePrintView>(path`/aftersales/credit-notes/${id}/print`, record ? { record: 1 } : undefined);

export const cancelCreditNote = (id: string, reason: string) =>
  apiPost<unknown>(path`/aftersales/credit-notes/${id}/cancel`, { reason });

const reportQuery = <Report>(address: string, filter: ReturnReportRange) =>
  queryOptions({ queryKey: [...REPORTS, address, filter], queryFn: () => apiGet<Report>(address, filter) });

export const articleReturnsQuery = (range: ReturnReportRange) =>
  reportQuery<ArticleReturns>('/aftersales/reports/articles', range);
export const returnRegisterQuery = (filter: ReturnRegisterFilter) =>
  reportQuery<ReturnRegister>('/aftersales/reports/register', filter);
export const salesmanReturnsQuery = (range: ReturnReportRange) =>
  reportQuery<{ rows: SalesmanReturns[] }>('/aftersales/reports/salesmen', range);
export const creditSettlementQuery = (range: ReturnReportRange) =>
  reportQuery<CreditSettlement>('/aftersales/reports/settlement', range);
