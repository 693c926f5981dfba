import type { ActivityParams, JournalEntry } from '@mirvo/domain/api/journals.ts';
import type { StaffName } from '@mirvo/domain/api/staff.ts';
import { refusal } from './refusal.ts';
import type { ShopContext } from './shopContext.ts';

type Sentences = typeof import('../../../locales/en/text.json');

/** The sentences that the client can tell of a journal line; their placeholders name the parameters to give. */
export type NoteCode = keyof (Sentences['stockMove'] & Sentences['customerLedger'] & Sentences['supplierLedger']);

/** The document behind journal lines. One source serves all three journals. */
export interface JournalSource {
  refType: string;
  refId: string;
  refNo?: string | null;
  /** The business date; today unless given. */
  date?: string;
  /** The moment, if it was not now. */
  at?: string | undefined;
  /** Who took the money and gave the goods, if not the person whose device sends this. */
  by?: StaffName;
  note?: string | null;
  noteCode?: NoteCode | null;
  noteParams?: ActivityParams | null;
}

export function journalFields(
  shop: ShopContext,
  source: JournalSource,
  reversalOf: string | null = null,
): Omit<JournalEntry, 'id'> {
  const { by = shop.staff } = source;
  return {
    date: source.date ?? shop.today,
    createdAt: source.at ?? shop.now,
    refType: source.refType,
    refId: source.refId,
    refNo: source.refNo ?? null,
    note: source.note ?? null,
    noteCode: source.noteCode ?? null,
    noteParams: source.noteParams ?? null,
    staffId: by.id,
    staffName: by.name,
    reversalOf,
  };
}

/** A closed day has been counted and summed up, so only the owner may still write to any journal on it by choice. */
export function requireUnlockedDay(shop: ShopContext, date: string): void {
  const { lastDayClosed } = shop.profile;
  const closed = lastDayClosed !== null && date <= lastDayClosed;
  if (closed && !shop.staff.isOwner && !shop.afterTheFact) throw refusal('DAY_CLOSED', { date });
}

export const linesOf = ({ refType, refId }: JournalSource) => ({ where: { refType, refId } });

/** The lines that still count: neither reversals nor reversed. So reversing twice undoes nothing twice. */
export function standing<T extends Pick<JournalEntry, 'id' | 'reversalOf'>>(lines: readonly T[]): T[] {
  const reversed = new Set(lines.map((line) => line.reversalOf));
  return lines.filter((line) => line.reversalOf === null && !reversed.has(line.id));
}

/** A fraction or NaN in a journal would spoil every balance after it. */
export function wholeNumber(value: number): number {
  if (!Number.isSafeInteger(value)) throw new Error(`A journal takes whole numbers, not ${value}`);
  return value;
}
