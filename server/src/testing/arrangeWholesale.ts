import { randomUUID } from 'node:crypto';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import type { SavedBill, WholesaleBillLine, WholesaleBillRequest } from '@mirvo/domain/api/wholesale/bills.ts';
import type { SaveAgentRequest, WholesaleAgent } from '@mirvo/domain/api/wholesale/money.ts';
import type { PartyOverview, SavePartyRequest, WholesaleParty } from '@mirvo/domain/api/wholesale/parties.ts';
import type { ApiClient } from './apiClient.ts';
import { addArticle } from './arrange.ts';

export function addParty(api: ApiClient, fields: Partial<SavePartyRequest> = {}): Promise<WholesaleParty> {
  return api.post('/wholesale/parties', { name: 'Kochi Shoe Mart', city: 'Kochi', stateCode: '32', ...fields });
}

export const overviewOf = (api: ApiClient, party: { id: string }) =>
  api.get<PartyOverview>(`/wholesale/parties/${party.id}`);

/** On 2 %, unless told otherwise. */
export function addAgent(api: ApiClient, fields: Partial<SaveAgentRequest> = {}): Promise<WholesaleAgent> {
  return api.post('/wholesale/agents', { name: 'Suresh', commissionBp: 200, ...fields });
}

/** A black shoe in sizes 6 to 10, sold in sets of 1-2-2-2-1 at ₹600 a pair plus 5 % GST, with 20 pairs of each size. */
export async function addSetArticle(api: ApiClient, fields: Parameters<typeof addArticle>[1] = {}) {
  const [ratio] = (await api.get<CatalogMasters>('/catalog/masters')).ratios.filter((one) => one.sizes[0] === '6');
  if (!ratio) throw new Error("The shop has no men's set");
  const { id: setRatioId, sizes, sizeScaleId } = ratio;
  const shoe = { articleNo: 'OX-1', sizes, sizeScaleId, setRatioId, wsp: 600_00, stock: 20 };
  const article = await addArticle(api, { ...shoe, ...fields });
  const black = { articleId: article.id, colour: 'Black' };
  return {
    ...article,
    black: { ...black, setRatioId },
    grid: (pairs: Record<string, number>, rate?: number): WholesaleBillLine => ({
      type: 'GRID',
      ...black,
      sizes: pairs,
      rate,
    }),
    inSets: (sets: number): WholesaleBillLine => ({ type: 'SET', ...black, setRatioId, sets }),
  };
}

/** Saves a bill, on credit unless `payments` are named. */
export async function billParty(
  api: ApiClient,
  party: { id: string },
  lines: WholesaleBillLine[],
  fields: Partial<WholesaleBillRequest> = {},
) {
  const bill = { id: randomUUID(), customerId: party.id, lines, ...fields };
  return (await api.post<SavedBill>('/wholesale/invoices', bill)).invoice;
}
