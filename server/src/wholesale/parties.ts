/*
 * Keeps wholesale parties, each of which is a customer record of kind WHOLESALE joined to a
 * separate record of terms under the same id. Reading goes through one join that fills in empty
 * terms, so callers need not care whether any were saved. Saving writes the customer first and the
 * terms after it, as a new party has no id before that. The terms are written whole, so each
 * writer carries over the parts it does not change. Opening balances go to the customer ledger.
 */
import type { UpdateCustomerRequest } from '@mirvo/domain/api/customers.ts';
import type {
  OpeningRequest,
  PartyRateRule,
  SavePartyRequest,
  WholesaleParty,
} from '@mirvo/domain/api/wholesale/parties.ts';
import { OPENING_BILL } from '@mirvo/domain/wholesale.ts';
import { articles } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { createCustomer, requireDiscountWithinLimit, updateCustomer } from '#customers/saveCustomer.ts';
import { brands, categories } from '#masters/records.ts';
import { discountOf } from './rates.ts';
import { agents, partyTerms, type PartyTerms } from './records.ts';

export type Party = StoredCustomer & PartyTerms;

/** A customer may have been made a party on the customer page, which knows no terms. */
const withTerms = (shop: ShopContext, customer: StoredCustomer): Party => ({
  ...customer,
  ...(partyTerms.find(shop, customer.id) ?? { pan: null, agentId: null, rates: [] }),
});

export function getParty(shop: ShopContext, id: string): Party {
  const customer = customers.get(shop, id);
  // A retail customer's id is refused, so whatever starts from here deals with parties only.
  if (customer.kind !== 'WHOLESALE') throw refusal('NOT_A_WHOLESALE_PARTY');
  return withTerms(shop, customer);
}

export function findParties(shop: ShopContext, text?: string | null, limit?: number): Party[] {
  return customers
    .list(shop, {
      where: { kind: 'WHOLESALE' },
      search: { text: text ?? undefined, in: ['name', 'phone', 'mobile', 'city', 'gstin'] },
      orderBy: 'name',
      limit,
    })
    .map((customer) => withTerms(shop, customer));
}

/**
 * Leaves out the agreed rates and two fields of the customer record, so they do not go out with
 * the party.
 */
export const partyRecord = ({ rates, mobile, createdAt, ...party }: Party): WholesaleParty => party;

/**
 * A party with 0 credit days keeps its 0; only a missing value falls back to the shop's setting.
 */
export const creditDaysOf = (shop: ShopContext, party: Party) => party.creditDays ?? shop.settings.wholesale.creditDays;

/** What the shop knows of a retail customer stays, as far as nothing else was typed. */
function adoptCustomer(shop: ShopContext, id: string, typed: UpdateCustomerRequest): StoredCustomer {
  const { kind, name } = customers.get(shop, id);
  if (kind === 'WHOLESALE') throw refusal('DUPLICATE', { name });
  // Fields left null are dropped, so an empty box on the form does not wipe a phone number or city
  // that the shop already had.
  const filled = Object.entries(typed).filter(([, value]) => value !== null);
  return updateCustomer(shop, id, Object.fromEntries(filled));
}

/** Adds a party, or changes the one with this id. */
export function saveParty(shop: ShopContext, request: SavePartyRequest, id?: string): WholesaleParty {
  const { pan, agentId, customerId, ...fields } = request;
  if (!fields.name) throw refusal('NAME_REQUIRED');
  // The result is not used: the agent is looked up before anything is written.
  if (agentId) agents.get(shop, agentId);
  // The request has no rates, so those already agreed are carried over; the write below would
  // otherwise lose them.
  const rates = id ? getParty(shop, id).rates : [];
  const newParty = { ...fields, kind: 'WHOLESALE' as const };
  const adopted = customerId ? adoptCustomer(shop, customerId, newParty) : undefined;
  const customer = id ? updateCustomer(shop, id, fields) : (adopted ?? createCustomer(shop, newParty));
  partyTerms.put(shop, { id: customer.id, pan, agentId, rates });
  return partyRecord(withTerms(shop, customer));
}

/**
 * Makes `amount` the party's whole opening balance, in place of what was set or imported before. Corrected alone, it is as
 * old as it was.
 */
export function setOpeningBalance(shop: ShopContext, partyId: string, request: OpeningRequest): void {
  const party = getParty(shop, partyId);
  const line = { partyId, account: 'UDHAAR', type: 'OPENING' } as const;
  // Takes the last opening that is not itself a reversal; there is none the first time.
  const before = customerLedger.entries.list(shop, { where: { ...line, reversalOf: null } }).at(-1);
  const { amount, date = before?.date ?? shop.today } = request;
  // A due date in the request wins. With a new date but no due date, the balance is due on that
  // date, as the old due date belonged to the old one. With neither, an opening of 60 days ago
  // that fell due 45 days ago keeps both when only its amount changes.
  const dueDate = request.dueDate ?? (request.date ? null : before?.dueDate) ?? date;
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const source = { refType: 'partyOpening', refId: partyId, refNo: OPENING_BILL, date };
  customerLedger.setOpening(shop, source, { ...line, amount, dueDate });
  audit(shop, 'WS_PARTY_OPENING', { customer: party.name, amount }, { entity: 'customer', entityId: partyId });
}

/**
 * Tells in which records a rule's refId is to be looked up, by the rule's scope.
 */
export const RATE_TARGETS = { ARTICLE: articles, BRAND: brands, CATEGORY: categories };

export function setPartyRates(shop: ShopContext, partyId: string, rates: PartyRateRule[]): void {
  const party = getParty(shop, partyId);
  const { pan, agentId, name, discountBp: usual } = party;
  // Two rules for the same target would leave it open which one holds.
  if (new Set(rates.map((rule) => rule.scope + rule.refId)).size < rates.length) throw refusal('RATE_DUPLICATE');
  for (const rule of rates) {
    const { scope, refId, rate, discountBp } = rule;
    // A rule has either a rate or a discount: both or neither is refused. A fixed rate is for a
    // single article, since a brand or category covers goods of different prices.
    if ((rate === null) === (discountBp === null) || (rate !== null && scope !== 'ARTICLE'))
      throw refusal('RATE_INVALID');
    RATE_TARGETS[scope].get(shop, refId);
    const before = party.rates.find((one) => one.scope === scope && one.refId === refId);
    // What the party already has is passed on with the new discount: with 500 as usual and 1200
    // under the old rule, 1200 goes along. A target without an old rule counts as 0.
    const had = before ? discountOf(shop, party, before) : 0;
    requireDiscountWithinLimit(shop, { customer: name }, discountOf(shop, party, rule), Math.max(usual, had));
  }
  // Written only after every rule has passed, so one bad rule leaves the old list as it was. The
  // new list replaces the old one, and an empty list removes all rates.
  partyTerms.put(shop, { id: partyId, pan, agentId, rates });
  audit(shop, 'PARTY_RATES_SET', { count: rates.length }, { entity: 'customer', entityId: partyId });
}
