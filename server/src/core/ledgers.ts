import type { CustomerLedgerLine, LedgerEntry, SentLine, SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import { SET_OFF_TYPES, type CustomerAccount } from '@mirvo/domain/journals.ts';
import { collection } from './collection.ts';
import { journalFields, linesOf, requireUnlockedDay, standing, wholeNumber, type JournalSource } from './journal.ts';
import type { ShopContext } from './shopContext.ts';

/** A line as an account's page shows it. */
export function sentLine<Account extends string, Type extends string>(
  line: LedgerEntry<Account, Type>,
): SentLine<LedgerEntry<Account, Type>> {
  const { partyId, createdAt, staffId, staffName, reversalOf, ...sent } = line;
  return sent;
}

type AfterBooking = (shop: ShopContext, source: JournalSource, partyId: string) => void;

/** The accounts that the shop keeps with one kind of party. */
function partyLedger<Account extends string, Type extends string>(
  name: string,
  noBalances: Record<Account, number>,
  afterBooking: readonly AfterBooking[] = [],
) {
  type Entry = LedgerEntry<Account, Type>;
  type Line = Pick<Entry, 'partyId' | 'account' | 'type' | 'amount'> & { dueDate?: string | null };
  const entries = collection<Entry>(name, { indexes: ['partyId', 'refId', 'date'] });

  function record(shop: ShopContext, entry: Omit<Entry, 'id'>): Entry {
    requireUnlockedDay(shop, entry.date);
    return entries.add(shop, entry);
  }

  function reverseLine(shop: ShopContext, source: JournalSource, type: Type, entry: Entry): Entry {
    const undone = { ...entry, ...journalFields(shop, source, entry.id), type };
    return record(shop, { ...undone, amount: -entry.amount, dueDate: null });
  }

  /** Lines of one party. One of 0 is left out. */
  function post(shop: ShopContext, source: JournalSource, ...lines: [Line, ...Line[]]): void {
    for (const { partyId, account, type, amount, dueDate = null } of lines)
      if (wholeNumber(amount) !== 0)
        record(shop, { ...journalFields(shop, source), partyId, account, type, amount, dueDate });
    for (const follow of afterBooking) follow(shop, source, lines[0].partyId);
  }

  /** The opening balances that stand. */
  const openingsIn = (lines: readonly Entry[]): Entry[] => standing(lines.filter((entry) => entry.type === 'OPENING'));

  function balancesByParty(shop: ShopContext, partyIds?: readonly string[]): Map<string, Record<Account, number>> {
    const parties = new Map<string, Record<Account, number>>();
    for (const row of entries.sumBy(shop, 'amount', ['partyId', 'account'], { where: { partyId: { in: partyIds } } })) {
      parties.set(row.partyId, { ...(parties.get(row.partyId) ?? noBalances), [row.account]: row.total });
    }
    return parties;
  }

  return {
    /** Read these freely; write them only through `post` and `reverse`. */
    entries,

    post,

    /** Books an opening balance in place of what was entered before. That never stood, not even on the days before. */
    setOpening(shop: ShopContext, source: JournalSource, ...lines: [Line, ...Line[]]): void {
      for (const entry of openingsIn(entries.list(shop, { where: { partyId: lines[0].partyId } })))
        reverseLine(shop, { ...source, date: entry.date }, entry.type, entry);
      post(shop, source, ...lines);
    },

    /**
     * Undoes every line of the source's document, or only those of one party, with lines of the given type, last first: a
     * payment is taken back before its bill, so that nothing else is paid with it meanwhile.
     */
    reverse(shop: ShopContext, source: JournalSource, type: Type, partyId?: string): Entry[] {
      const lines = entries.list(shop, { where: { ...linesOf(source).where, partyId } });
      const reversals = standing(lines.filter((entry) => !SET_OFF_TYPES.includes(entry.type)))
        .toReversed()
        .map((entry) => reverseLine(shop, source, type, entry));
      for (const id of new Set(reversals.map((entry) => entry.partyId)))
        for (const follow of afterBooking) follow(shop, source, id);
      return reversals;
    },

    /** Oldest first. An opening balance that was replaced is no event. */
    statement(shop: ShopContext, partyId: string): Entry[] {
      const lines = entries.list(shop, { where: { partyId }, orderBy: 'date' });
      const openings = openingsIn(lines);
      return lines.filter((entry) => entry.type !== 'OPENING' || openings.includes(entry));
    },

    balances: (shop: ShopContext, partyId: string) =>
      balancesByParty(shop, [partyId]).get(partyId) ?? { ...noBalances },

    /** Of the given parties, or of all; a party without lines is missing. */
    balancesByParty,
  };
}

/** What must hold of a customer's accounts after whatever is booked in them. */
export const afterCustomerBooking: AfterBooking[] = [];

export const customerLedger = partyLedger<CustomerAccount, CustomerLedgerLine['type']>(
  'customerLedger',
  { UDHAAR: 0, ADVANCE: 0, CREDIT_NOTE: 0 },
  afterCustomerBooking,
);

export const supplierLedger = partyLedger<'MONEY', SupplierLedgerEntry['type']>('supplierLedger', { MONEY: 0 });
