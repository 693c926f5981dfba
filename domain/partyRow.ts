/*
 * Flattens an account overview into one row, lifting the agent's name, balances and ageing out of
 * their nested objects.
 */
import type { PartyOverview, PartyRow } from './api/wholesale/parties.ts';

/** A party's account in brief, as lists and entry screens hold it. */
export function partyRowOf(account: Omit<PartyOverview, 'rates'>, lastBillDate: string | null = null): PartyRow {
  const { party, agent, balances, ageing, available, creditDays, bills } = account;
  const { id, name, phone, city, stateCode, gstin, agentId, rateBasis, discountBp, creditLimit } = party;
  // A null available never counts as over the limit, nor does exactly 0. The Set counts an invoice
  // once even if several bills carry its id.
  return {
    id,
    name,
    phone,
    city,
    stateCode,
    gstin,
    agentId,
    agentName: agent?.name ?? null,
    rateBasis,
    discountBp,
    creditLimit,
    creditDays,
    outstanding: balances.UDHAAR,
    advance: balances.ADVANCE,
    creditNote: balances.CREDIT_NOTE,
    available,
    overLimit: available != null && available < 0,
    overdue: ageing.overdue,
    daysOverdue: ageing.daysOverdue,
    openBills: new Set(bills.map((bill) => bill.invoiceId)).size,
    lastBillDate,
  };
}
