import type {
  CustomerAccount,
  CustomerLedgerType,
  DayBookCategory,
  StockBucket,
  StockMoveType,
  SupplierLedgerType,
} from '../journals.ts';
import type { PaymentMode } from '../paymentModes.ts';
import type { Sent } from './sent.ts';

/** The values of an activity sentence. Their names decide how the client formats them. */
export type ActivityParams = Record<string, string | number | boolean | string[] | null | undefined>;

/** What every journal line says: when, by whom, for which document, and why. */
export interface JournalEntry {
  id: string;
  date: string;
  createdAt: string;
  refType: string | null;
  refId: string | null;
  refNo: string | null;
  note: string | null;
  noteCode: string | null;
  noteParams: ActivityParams | null;
  staffId: string;
  staffName: string;
  /** The line that this one undoes. Lines are never changed or removed. */
  reversalOf: string | null;
}

/** One colour and size of an article. */
export interface StockItem {
  articleId: string;
  variantId: string;
  articleNo: string;
  colour: string;
  size: string;
}

/** How a line of a document names its pairs. */
export interface LineItem extends StockItem {
  name: string;
}

export interface StockMove extends JournalEntry, StockItem {
  type: StockMoveType;
  locationId: string;
  bucket: StockBucket;
  /** Pairs: above 0 came in, below 0 went out. */
  qty: number;
  /** Per pair, where the document knows it. */
  cost?: number | null;
}

export interface DayBookEntry extends JournalEntry {
  mode: PaymentMode;
  direction: 'IN' | 'OUT';
  amount: number;
  category: DayBookCategory;
  partyName: string | null;
  customerId: string | null;
  txnRef: string | null;
  bankAccountId: string | null;
}

export interface LedgerEntry<Account extends string = string, Type extends string = string> extends JournalEntry {
  partyId: string;
  account: Account;
  type: Type;
  /** Above 0 raises the account's balance. */
  amount: number;
  dueDate: string | null;
}

export type CustomerLedgerLine = LedgerEntry<CustomerAccount, CustomerLedgerType>;

/** What an account's page is told of a line. */
export type SentLine<Line extends LedgerEntry> = Sent<
  Omit<Line, 'partyId' | 'createdAt' | 'staffId' | 'staffName' | 'reversalOf'>
>;
export type CustomerLedgerEntry = SentLine<CustomerLedgerLine>;

/** Above 0 the shop owes more. Karigars and job workers are suppliers too, with types of their own. */
export type SupplierLedgerEntry = LedgerEntry<'MONEY', SupplierLedgerType | (string & {})>;
