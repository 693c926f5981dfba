import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import { financialYearOf } from '@mirvo/domain/dates.ts';

/** A document made without the server, waiting to be sent. */
export interface OutboxEntry {
  kind: string;
  /** The document's idempotency key. */
  id: string;
  serial: number;
  number: string;
  date: string;
  amount: number;
  /** The complete request that sending posts. */
  body: object;
  print?: BillPrintRecord;
  createdAt: number;
  /** A FAILED entry is sent again only when somebody retries it, and holds back the later ones of its kind. */
  status: 'PENDING' | 'FAILED';
  error: string | null;
  errorDetails: Record<string, unknown> | null;
}

export const entryFyCode = (entry: OutboxEntry) => financialYearOf(entry.date).code;

/** The order of sending: the server takes a device's numbers only one after the other. */
export function outboxOrder(a: OutboxEntry, b: OutboxEntry): number {
  return a.kind.localeCompare(b.kind) || entryFyCode(a).localeCompare(entryFyCode(b)) || a.serial - b.serial;
}
