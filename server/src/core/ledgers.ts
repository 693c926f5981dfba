import type { CustomerLedgerLine, LedgerEntry, SentLine, SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { CustomerAccount } from '@mirvo/domain/journals.ts';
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

/** The accounts that the shop keeps with one kind of party. */
function partyLedger<Account extends string, Type extends string>(name: string, noBalances: Record<Account, number>) {
  type Entry = LedgerEntry<Account, Type>;
  type Line = Pick<Entry, 'partyId' | 'account' | 'type' | 'amount'> & { dueDate?: string | null };
  const entries = collection<Entry>(name, { indexes: ['partyId', 'refId', 'date'] });

  function record(shop: ShopContext, entry: Omit<Entry, 'id'>): Entry {
    requireUnlockedDay(shop, entry.date);
    return entries.add(shop, entry);
  }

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

    /** A line of 0 is left out. */
    post(shop: ShopContext, source: JournalSource, { partyId, account, type, amount, dueDate = null }: Line): void {
      if (wholeNumber(amount) === 0) return;
      record(shop, { ...journalFields(shop, source), partyId, account, type, amount, dueDate });
    },

    /** Undoes every line of the source's document, or only those of one party, with lines of the given type. */
    reverse(shop: ShopContext, source: JournalSource, type: Type, partyId?: string): Entry[] {
      return standing(entries.list(shop, { where: { ...linesOf(source).where, partyId } })).map((entry) =>
        record(shop, {
          ...entry,
          ...journalFields(shop, source, entry.id),
          type,
          amount: -entry.amount,
          dueDate: null,
        }),
      );
    },

    /** Oldest first. */
    statement: (shop: ShopContext, partyId: string): Entry[] =>
      entries.list(shop, { where: { partyId }, orderBy: 'date' }),

    balances: (shop: ShopContext, partyId: string) =>
      balancesByParty(shop, [partyId]).get(partyId) ?? { ...noBalances },

    /** Of the given parties, or of all; a party without lines is missing. */
    balancesByParty,
  };
}

export const customerLedger = partyLedger<CustomerAccount, CustomerLedgerLine['type']>('customerLedger', {
  UDHAAR: 0,
  ADVANCE: 0,
  CREDIT_NOTE: 0,
});

export const supplierLedger = partyLedger<'MONEY', SupplierLedgerEntry['type']>('supplierLedger', { MONEY: 0 });
