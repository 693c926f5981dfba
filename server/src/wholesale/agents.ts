/*
 * Keeps the agents of the wholesale trade and works out what they have earned, been paid and are
 * still owed. No balance is stored: commissionEntries rebuilds the account from bills, credit
 * notes, cancellations and payouts, with earnings positive and payouts negative. The list, the
 * statement and the limit on a payout all add up these same entries, so a new kind of entry
 * reaches them all. Saving an agent and paying one are the two writers, and both leave an audit
 * record.
 */
import type {
  AgentLedgerEntry,
  AgentPayout,
  AgentRow,
  AgentStatement,
  SaveAgentRequest,
  SavedVoucher,
  WholesaleAgent,
} from '@mirvo/domain/api/wholesale/money.ts';
import type { Period } from '@mirvo/domain/api/wholesale/parties.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, totalOf } from '#core/dayBook.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { requireRateWithinLimit } from '#customers/saveCustomer.ts';
import { creditNoteLines, creditNotes } from '#exchange/records.ts';
import { brands } from '#masters/records.ts';
import { invoices } from '#sales/records.ts';
import { goodsValue } from './billViews.ts';
import { commissionOn, type CommissionRates } from './commission.ts';
import { duesOf } from './dues.ts';
import { findParties } from './parties.ts';
import { duesTotals, partyRows } from './partyViews.ts';
import { agentPayouts, agents, wholesaleBills, type WholesaleBill } from './records.ts';
import { receivedFrom, runningBalance } from './statement.ts';

/**
 * The shop's limit is tested against the dearest rate, so a high rate for a single brand cannot
 * pass behind a low general one.
 */
const highestRate = ({ commissionBp, brandCommission }: CommissionRates) =>
  Math.max(commissionBp, ...Object.values(brandCommission));

export function saveAgent(shop: ShopContext, request: SaveAgentRequest, id?: string): WholesaleAgent {
  if (!request.name) throw refusal('NAME_REQUIRED');
  // Called for its refusal alone: a rate for a brand that the shop does not have stops the save.
  for (const brandId of Object.keys(request.brandCommission)) brands.get(shop, brandId);
  const before = id ? agents.get(shop, id) : undefined;
  // The former highest rate goes along when an agent is edited; for a new one it is undefined.
  requireRateWithinLimit(shop, { customer: request.name }, highestRate(request), before && highestRate(before));
  const after = id ? agents.update(shop, id, request) : agents.add(shop, request);
  const details = { action: id ? 'AGENT_EDIT' : 'AGENT_CREATE', entity: 'agent', entityId: after.id, before, after };
  audit(shop, id ? 'CUSTOMER_EDIT' : 'CUSTOMER_CREATE', { name: after.name, phone: after.phone }, details);
  return after;
}

type Entry = Omit<AgentLedgerEntry, 'balance'> & { createdAt: string };

/** What was earned or taken back, and its opposite if the document was cancelled. */
function withCancellation(
  entry: Entry,
  type: Entry['type'],
  { id, cancelledAt }: { id: string; cancelledAt: string | null },
): Entry[] {
  if (!cancelledAt) return [entry];
  const when = { date: toIstDate(cancelledAt), createdAt: cancelledAt };
  // The first entry stays and the opposite is dated on the day of the cancel in Indian time, so a
  // period that ended earlier keeps its figures. The suffix keeps the two ids apart.
  return [entry, { ...entry, ...when, id: `${id}:cancel`, type, taxable: -entry.taxable, amount: -entry.amount }];
}

/** A bill earns its commission, and a return takes back what its own pairs had earned. */
function billEntries(shop: ShopContext, { id, commission, commissionRates }: WholesaleBill): Entry[] {
  // The rates come from the bill and not from the agent, so a later change of the agent's rates
  // leaves old bills and their returns alone.
  const invoice = invoices.get(shop, id);
  const { date, createdAt, number: refNo, customerName: party } = invoice;
  const earned: Entry = {
    id,
    type: 'COMMISSION',
    date,
    createdAt,
    refNo,
    party,
    taxable: goodsValue(invoice),
    amount: commission,
  };
  const returns = creditNotes.list(shop, { where: { invoiceId: id } }).flatMap((note) => {
    const { date, createdAt, number: refNo } = note;
    const lines = creditNoteLines.list(shop, { where: { creditNoteId: note.id } });
    // Both are negative, and a cancelled credit note turns them round: -24 is followed by +24.
    const takenBack = { taxable: -sumOf(lines, (line) => line.taxable), amount: -commissionOn(commissionRates, lines) };
    const entry: Entry = { id: note.id, type: 'CN_REVERSAL', date, createdAt, refNo, party, ...takenBack };
    return withCancellation(entry, 'CN_CANCELLED', note);
  });
  return [...withCancellation(earned, 'COMMISSION_REVERSAL', invoice), ...returns];
}

/** The agent's account is read from the bills and payouts themselves, so it cannot fall out of step with them. */
export function commissionEntries(shop: ShopContext, agentId: string): Entry[] {
  const payouts = agentPayouts
    .list(shop, { where: { agentId } })
    .map(({ id, date, createdAt, number, total }): Entry => {
      return { id, type: 'PAYOUT', date, createdAt, refNo: number, party: null, taxable: 0, amount: -total };
    });
  return [...wholesaleBills.list(shop, { where: { agentId } }).flatMap((bill) => billEntries(shop, bill)), ...payouts];
}

export function commissionIn(entries: readonly Pick<Entry, 'type' | 'amount'>[]): AgentRow['commission'] {
  // Payouts are stored as negative amounts, so paid comes out positive: 240 earned and a payout of
  // -100 leave a balance of 140, and 240 - 140 = 100 paid.
  const earned = totalOf(entries.filter((entry) => entry.type !== 'PAYOUT'));
  const balance = totalOf(entries);
  return { earned, paid: earned - balance, balance };
}

export function listAgents(shop: ShopContext): AgentRow[] {
  return agents.list(shop, { orderBy: 'name' }).map((agent) => {
    const parties = partyRows(shop, { agentId: agent.id });
    const commission = commissionIn(commissionEntries(shop, agent.id));
    return { ...agent, commission, parties: parties.length, ...duesTotals(parties) };
  });
}

export function agentStatement(shop: ShopContext, id: string, period: Period): AgentStatement {
  const agent = agents.get(shop, id);
  const account = runningBalance(commissionEntries(shop, id), period, (entry) => entry.amount);
  // Worked out from the rows of the statement, not from the agent's whole account.
  const { earned, paid } = commissionIn(account.rows);
  const parties = findParties(shop).filter((party) => party.agentId === id);
  const owing = parties
    .map((party) => {
      // The dues are taken as they stood at the end of the period.
      const { total: outstanding, overdue, daysOverdue } = duesOf(shop, party.id, period.to).ageing;
      return { ...pick(party, ['id', 'name', 'city']), outstanding, overdue, daysOverdue };
    })
    .filter((party) => party.outstanding > 0);
  // Collected covers all the agent's parties, also those that owe nothing by now and so are left
  // out of the list of parties.
  return {
    ...account,
    agent,
    totals: {
      sales: sumOf(account.rows, (row) => row.taxable),
      collected: sumOf(parties, (party) => receivedFrom(shop, party.id, period)),
      earned,
      paid,
    },
    parties: owing,
    outstanding: sumOf(owing, (party) => party.outstanding),
  };
}

export function payAgent(shop: ShopContext, agentId: string, { id, payments, date, note }: AgentPayout): SavedVoucher {
  const { name } = agents.get(shop, agentId);
  const total = totalOf(payments);
  // Measured against the whole account and before a number is taken. Paying out exactly the
  // balance is allowed.
  if (total > totalOf(commissionEntries(shop, agentId))) throw refusal('PAYOUT_EXCEEDS_BALANCE');
  const { number } = takeNumber(shop, 'AP', { date });
  // The stored payout lowers the agent's balance, and bookPayments records the money going out.
  // With one of them missing, the agent's account and the day book would disagree.
  agentPayouts.insert(shop, { id, agentId, number, date, createdAt: shop.now, total });
  const source = { refType: 'agentPayout', refId: id, refNo: number, date, note: note || null };
  bookPayments(shop, source, { direction: 'OUT', category: 'COMMISSION', payments, partyName: name });
  audit(shop, 'AGENT_PAYOUT', { number, agent: name, amount: total }, { entityId: agentId });
  return { number, total };
}
