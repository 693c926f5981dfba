/*
 * Gathers the requests of the wholesale pages: wholesaleQueries describes what is read and cached,
 * wholesaleApi what is sent on a user's action. Most queries go through two helpers, read for a
 * plain query and list for a filtered one that keeps its old rows while loading. Both put "ws" in
 * front of the key. The functions in wholesaleApi invalidate nothing in their own bodies.
 */
import type * as Bills from '@mirvo/domain/api/wholesale/bills.ts';
import type * as Cartons from '@mirvo/domain/api/wholesale/cartons.ts';
import type * as Documents from '@mirvo/domain/api/wholesale/documents.ts';
import type * as Money from '@mirvo/domain/api/wholesale/money.ts';
import type * as Parties from '@mirvo/domain/api/wholesale/parties.ts';
import type { WholesaleReportKind, WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import type { ChequeStep } from '@mirvo/domain/wholesale.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { pageParams } from '#platform/paging.ts';
import { path } from '#platform/path.ts';
import { PAIR_IN_HAND, WITH_OWN_ID, WITH_OWN_TOTAL } from '#platform/transport.ts';

/** Every key begins with "ws", so that one refresh after a write renews every wholesale screen. */
export const WHOLESALE = [['ws']];
/**
 * For writes that also make article data stale, which is cached outside the "ws" prefix.
 */
export const WHOLESALE_AND_STOCK = [['ws'], ['articles']];

/** Leaves out what is empty or off; a switch that is on travels as 1. */
function filled(filter: Record<string, string | boolean | undefined>): object {
  // Keeps what is truthy: { q: '', agentId: 'a1', onlyDue: true } ends as { agentId: 'a1',
  // onlyDue: 1 }. False and undefined disappear, but the string '0' would stay, since only the
  // empty string is falsy.
  const given = Object.entries(filter).filter(([, value]) => value);
  return Object.fromEntries(given.map(([name, value]) => [name, value === true ? 1 : value]));
}

/**
 * Key and params are given separately, so whatever changes the answer has to be put in the key by
 * the caller; otherwise two different requests would share one cache entry.
 */
function read<Answer>(key: unknown[], address: string, params?: object) {
  return queryOptions({ queryKey: ['ws', ...key], queryFn: () => apiGet<Answer>(address, params) });
}

/** Keeps its rows on screen while those of another filter load. */
function list<Answer>(name: string, address: string, params: object) {
  // The params serve as the key as well, so the two cannot drift apart. Because `filled` has
  // already dropped empty values, a cleared search and one never typed give the same entry.
  return queryOptions({ ...read<Answer>([name, params], address, params), placeholderData: keepPreviousData });
}

export const wholesaleQueries = {
  parties: (filter: { q: string; agentId?: string; onlyDue?: boolean }) =>
    list<Parties.PartyList>('parties', '/wholesale/parties', filled(filter)),
  party: (id: string) => read<Parties.PartyOverview>(['party', id], path`/wholesale/parties/${id}`),
  outstanding: (id: string) =>
    read<Parties.PartyOutstanding>(['outstanding', id], path`/wholesale/parties/${id}/outstanding`),
  statement: (id: string, period: DateRange) =>
    read<Parties.PartyStatement>(['statement', id, period], path`/wholesale/parties/${id}/statement`, period),
  // The article ids arrive as one string and are compared as such in the key: the same ids in
  // another order make a separate entry and a new request.
  rate: (customerId: string, articleIds: string) =>
    read<{ rates: Parties.PartyRateCell[] }>(['rate', customerId, articleIds], '/wholesale/rate', {
      customerId,
      articleIds,
    }),

  // Goes through pageParams and not `filled`, since this filter carries a page number; each page
  // is cached by itself, and the previous one stays visible while the next loads.
  bills: (filter: DateRange & { q: string; status: string; customerId: string; page: number }) =>
    list<Bills.WholesaleBillList>('bills', '/wholesale/invoices', pageParams(filter)),
  billView: (id: string) => read<Bills.WholesaleBillView>(['bill', id], path`/wholesale/invoices/${id}`),

  cartons: (filter: { status: string; q: string }) =>
    list<Cartons.WholesaleCarton[]>('cartons', '/wholesale/cartons', filled(filter)),
  /** At the party's rate. */
  carton: (code: string, customerId: string) =>
    queryOptions({
      queryKey: ['ws', 'carton', code, customerId],
      // The party is in the key because the answer depends on it: the same code scanned for
      // another party is fetched anew. With retry off, a failed scan is reported after the first
      // request, without React Query's default repeats.
      queryFn: () => apiGet<Cartons.CartonScan>('/wholesale/cartons/scan', { code, customerId }, PAIR_IN_HAND),
      retry: false,
    }),
  // False is dropped by `filled`, so cutSizes(false) sends no parameter and cutSizes(true) sends
  // all as 1; the two are cached apart.
  cutSizes: (all: boolean) => list<Cartons.CutSizes>('cut', '/wholesale/cut-sizes', filled({ all })),
  lots: () => read<Cartons.OddSizeLot[]>(['lots', 'OPEN'], '/wholesale/lots', { status: 'OPEN' }),

  receipts: (customerId: string) =>
    read<Money.ReceiptRow[]>(['receipts', customerId], '/wholesale/receipts', { customerId }),
  // Takes either one party or a status with dates. The filter itself is in the key, so a party's
  // cheques and the general list never share an entry.
  cheques: (filter: { customerId: string } | { status: string; from: string; to: string }) =>
    list<Money.ChequeList>('cheques', '/wholesale/cheques', filled(filter)),

  orders: (filter: { customerId: string } | { status: string; q: string }) =>
    list<Documents.OrderRow[]>('orders', '/wholesale/orders', filled(filter)),
  order: (id: string) => read<Documents.OrderView>(['order', id], path`/wholesale/orders/${id}`),

  challans: (filter: { customerId: string } | { open: boolean; kind: string; status: string }) =>
    list<Documents.ChallanRow[]>('challans', '/wholesale/challans', filled(filter)),
  challan: (id: string) => read<Documents.ChallanView>(['challan', id], path`/wholesale/challans/${id}`),
  outside: (kind: string) => list<Documents.OutsideGoods>('outside', '/wholesale/challans/outside', filled({ kind })),

  agents: () => read<Money.AgentRow[]>(['agents'], '/wholesale/agents'),
  // Built with read, so it keeps no old data by itself; WholesaleAgentPage adds keepPreviousData
  // where it uses it.
  agentStatement: (id: string, period: DateRange) =>
    read<Money.AgentStatement>(['agent', id, period], path`/wholesale/agents/${id}/statement`, period),

  // The type parameter ties the answer to the kind asked for, so a caller gets the row types of
  // that very report without a cast.
  report: <Kind extends WholesaleReportKind>(kind: Kind, period: DateRange | undefined) =>
    read<WholesaleReports[Kind]>(['report', kind, period], path`/wholesale/reports/${kind}`, period),
};

type Numbered = { id: string; number: string };

/**
 * Plain functions, run once for each call. That matters for billPrintView: it is a GET, but it
 * notes a print, and as a cached query it could be repeated by a refetch and count prints nobody
 * made.
 */
export const wholesaleApi = {
  // With an id the party is replaced by PUT, without one it is created by POST. An empty string
  // counts as no id.
  partySave: (id: string | undefined, party: Parties.SavePartyRequest) =>
    id
      ? apiPut<Parties.WholesaleParty>(path`/wholesale/parties/${id}`, party)
      : apiPost<Parties.WholesaleParty>('/wholesale/parties', party),
  opening: (id: string, request: Parties.OpeningRequest) => apiPost(path`/wholesale/parties/${id}/opening`, request),
  ratesSet: (id: string, rates: Parties.PartyRateRule[]) => apiPut(path`/wholesale/parties/${id}/rates`, { rates }),

  preview: (request: Bills.PreviewRequest) => apiPost<Bills.WholesalePreview>('/wholesale/preview', request),
  bill: (request: Bills.WholesaleBillRequest) => apiPost<Bills.SavedBill>('/wholesale/invoices', request),
  /** The server notes the print, so that the next one is marked a duplicate. */
  billPrintView: (id: string) =>
    apiGet<Bills.WholesaleBillPrintView>(path`/wholesale/invoices/${id}/print`, { record: 1 }),
  billCancel: (id: string, reason: string) => apiPost(path`/wholesale/invoices/${id}/cancel`, { reason }),
  transport: (id: string, transport: Bills.TransportDetails) =>
    apiPut(path`/wholesale/invoices/${id}/transport`, transport),
  eway: (ids: string[]) => apiPost<Bills.EwayExport>('/wholesale/eway/export', { ids, all: true }),

  cartonCreate: (request: Cartons.CartonRequest) =>
    apiPost<Cartons.WholesaleCarton[]>('/wholesale/cartons', request, WITH_OWN_ID),
  cartonBreak: (id: string) => apiPost(path`/wholesale/cartons/${id}/break`, {}),
  lotCreate: (request: Cartons.LotRequest) => apiPost<Cartons.OddSizeLot>('/wholesale/lots', request),
  lotRemove: (id: string) => apiDelete(path`/wholesale/lots/${id}`),

  receipt: (request: Money.WholesaleReceipt) => apiPost<Money.SavedVoucher>('/wholesale/receipts', request),
  chequeAdd: (request: Money.ChequeRequest) => apiPost('/wholesale/cheques', request),
  // The step becomes the last part of the address. The types do not link it to the request body,
  // so the caller has to send the body that fits the step.
  chequeStep: (id: string, step: ChequeStep, request: Money.BounceRequest | { date: string } | { reason: string }) =>
    apiPost(path`/wholesale/cheques/${id}/${step}`, request),

  orderCreate: (request: Documents.OrderRequest) =>
    apiPost<{ order: Numbered }>('/wholesale/orders', request, WITH_OWN_TOTAL),
  pickList: (id: string) => apiGet<Documents.PickList>(path`/wholesale/orders/${id}/pick-list`),
  // Answers with a saved bill, just as `bill` and challanConvert do, so callers can treat the
  // three results alike.
  dispatch: (id: string, request: Documents.DispatchRequest) =>
    apiPost<Bills.SavedBill>(path`/wholesale/orders/${id}/dispatch`, request),
  orderCancel: (id: string, reason: string) => apiPost(path`/wholesale/orders/${id}/cancel`, { reason }),

  challanCreate: (request: Documents.ChallanRequest) =>
    apiPost<{ challan: Numbered }>('/wholesale/challans', request, WITH_OWN_TOTAL),
  challanConvert: (id: string, request: Documents.PickRequest) =>
    apiPost<Bills.SavedBill>(path`/wholesale/challans/${id}/convert`, request),
  challanReturn: (id: string, request: Documents.PickRequest) =>
    apiPost(path`/wholesale/challans/${id}/return`, request, WITH_OWN_ID),
  challanCancel: (id: string, reason: string) => apiPost(path`/wholesale/challans/${id}/cancel`, { reason }),

  agentSave: (id: string | undefined, agent: Money.SaveAgentRequest) =>
    id ? apiPut(path`/wholesale/agents/${id}`, agent) : apiPost('/wholesale/agents', agent),
  // The first id is the agent's. The payout has its own id inside the request, which
  // AgentPayoutDialog receives from its dialog on submitting.
  payout: (id: string, request: Money.AgentPayout) =>
    apiPost<Money.SavedVoucher>(path`/wholesale/agents/${id}/payouts`, request),
};
