import type { BillPrintCustomer, BillPrintPayment, BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import { financialYearOf } from '@mirvo/domain/dates.ts';

interface NotedPair {
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  qty: number;
}

/** What it takes to enter an exchange again. Nothing can be printed of one until the server has answered. */
export interface ExchangeNote {
  billNumber?: string;
  customer?: BillPrintCustomer | null;
  back: NotedPair[];
  taken: NotedPair[];
  /** What was given back counts below 0. */
  payments: BillPrintPayment[];
}

/** A document that the server has not answered for yet: made without it, or sent to it a moment ago. */
export interface OutboxEntry {
  kind: string;
  /** The document's idempotency key. */
  id: string;
  /** 0, with an empty number, while the device has none to give. */
  serial: number;
  number: string;
  /** What the number begins with. */
  prefix?: string;
  date: string;
  amount: number;
  /** The complete request that sending posts. */
  body: object;
  /** What is posted if that is refused when the customer has gone, of a bill that the device could not answer for. */
  bodyOnceGone?: object;
  /** Where it is posted, if not where its kind goes. */
  path?: string;
  /** Given for a document that the server would not book without it. */
  approvalId?: string;
  print?: BillPrintRecord;
  exchange?: ExchangeNote;
  createdAt: number;
  /** Who made it. It is sent by whoever is signed in. */
  staffId?: string;
  /**
   * A FAILED entry is sent again only when somebody retries it, and holds back the later ones of its kind. A BOOKED
   * one is on the server, and stays until somebody has been shown what became of it.
   */
  status: 'PENDING' | 'FAILED' | 'BOOKED';
  /**
   * A server error says nothing against the document, nor does a right that its sender lacks: though FAILED, it goes out
   * again with each pass.
   */
  unclear?: boolean;
  error: string | null;
  errorDetails: Record<string, unknown> | null;
  /** No screen has told anybody of this document yet. */
  untold?: boolean;
}

export const isToSend = ({ status, unclear }: OutboxEntry) => status === 'PENDING' || (status === 'FAILED' && unclear);

/** Whether the device can answer for the document, which then has its final number. Else the server may refuse it. */
export const standsAlone = ({ body }: Pick<OutboxEntry, 'body'>) => 'proposedSerial' in body;

export const entryFyCode = (entry: OutboxEntry) => financialYearOf(entry.date).code;

/** The order of sending: the server takes a device's numbers only one after the other. */
export function outboxOrder(a: OutboxEntry, b: OutboxEntry): number {
  return a.kind.localeCompare(b.kind) || entryFyCode(a).localeCompare(entryFyCode(b)) || a.serial - b.serial;
}
