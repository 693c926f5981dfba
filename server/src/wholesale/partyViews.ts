/*
 * Gathers what the shop knows of a party into views for its page and for the party list, and
 * writes nothing. `partyAccount` joins the terms with ledger balances and dues. The overview adds
 * the named rate rules to that, while the list flattens the same account into a row, so both show
 * the same figures. Totals are summed from the finished rows and therefore follow whatever filter
 * was applied.
 */
import type { PartyList, PartyOverview, PartyRateRow, PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { partyRowOf } from '@mirvo/domain/partyRow.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices } from '#sales/records.ts';
import { duesOf } from './dues.ts';
import { creditDaysOf, findParties, partyRecord, RATE_TARGETS, type Party } from './parties.ts';
import { agents } from './records.ts';

/**
 * A rule whose article, brand or category is not found gives an empty array, which `flatMap`
 * drops.
 */
function rateRows(shop: ShopContext, party: Party): PartyRateRow[] {
  return party.rates.flatMap((rule) => {
    const target = RATE_TARGETS[rule.scope].find(shop, rule.refId);
    if (!target) return [];
    // A target without an `articleNo` makes this false, and spreading false adds no fields.
    const article = 'articleNo' in target && { articleNo: target.articleNo, wsp: target.wsp, mrp: target.mrp };
    return { ...rule, name: target.name, ...article };
  });
}

/** A party's terms and where its account stands. */
export function partyAccount(shop: ShopContext, party: Party) {
  const balances = customerLedger.balances(shop, party.id);
  const agent = agents.find(shop, party.agentId);
  // A null limit means no ceiling, so `available` stays null and not 0. It can go negative: a
  // limit of 50000 against 60000 of UDHAAR gives -10000.
  return {
    party: partyRecord(party),
    balances,
    ...duesOf(shop, party.id),
    creditDays: creditDaysOf(shop, party),
    available: party.creditLimit === null ? null : party.creditLimit - balances.UDHAAR,
    agent: agent ? { id: agent.id, name: agent.name, commissionBp: agent.commissionBp } : null,
  };
}

export function partyOverview(shop: ShopContext, party: Party): PartyOverview {
  const { ageing, ...account } = partyAccount(shop, party);
  const { total: _total, ...buckets } = ageing;
  return { ...account, ageing: buckets, rates: rateRows(shop, party) };
}

interface PartyFilter {
  q?: string | null;
  agentId?: string;
  onlyDue?: boolean;
}

export function partyRows(shop: ShopContext, { q, agentId, onlyDue }: PartyFilter = {}): PartyRow[] {
  // `onlyDue` has to filter last, because `outstanding` exists only once the row is built. The
  // agent filter comes before that and spares the ledger and bill lookups for parties it drops.
  return findParties(shop, q)
    .filter((party) => !agentId || party.agentId === agentId)
    .map((party) => {
      const lastBill = invoices.first(shop, { where: { customerId: party.id, status: 'ACTIVE' }, orderBy: '-date' });
      return partyRowOf(partyAccount(shop, party), lastBill?.date);
    })
    .filter((row) => !onlyDue || row.outstanding > 0);
}

export const duesTotals = (rows: readonly PartyRow[]) => ({
  outstanding: sumOf(rows, (row) => row.outstanding),
  overdue: sumOf(rows, (row) => row.overdue),
});

export function listParties(shop: ShopContext, filter: PartyFilter): PartyList {
  const rows = partyRows(shop, filter);
  return { rows, totals: { ...duesTotals(rows), parties: rows.length } };
}
