import type { OutboxEntry } from './outboxEntry.ts';

/** Where this device's series of one kind of document stands. */
export interface OfflineSerialState {
  series: string;
  fyCode: string;
  /** The serial that the next document takes. */
  next: number;
}

export interface UsedSerial {
  series: string;
  fyCode: string;
  serial: number;
}

/** What the server holds under an entry's id. */
export interface BookedDocument {
  serial: number;
  number: string;
  total: number;
  /** It was booked by an earlier attempt, with other contents than the entry's. */
  differs?: boolean;
}

/** All that the outbox knows about one kind of document. */
export interface OutboxKindHandler {
  send(entry: OutboxEntry): Promise<BookedDocument>;
  /** Tells the server that the entry's number is cancelled. */
  voidNumber?(entry: OutboxEntry, reason: string): Promise<unknown>;
  /** Null when the server holds nothing under the entry's id. */
  findBooked?(entry: OutboxEntry): Promise<BookedDocument | null>;
  /** Null when the server cannot be asked. */
  nextNumber?(): Promise<OfflineSerialState | null>;
  /** Matches the paths of the POSTs that take a number online. */
  onlinePath?: RegExp;
  /** The number that the server gave, from the answer to such a POST. */
  onlineSerial?(answer: unknown): Partial<UsedSerial> | null | undefined;
  print?(entry: OutboxEntry): Promise<void>;
}

const handlers = new Map<string, OutboxKindHandler>();

export const registerOutboxKind = (kind: string, handler: OutboxKindHandler) => void handlers.set(kind, handler);
export const findOutboxKind = (kind: string) => handlers.get(kind);
export const outboxKinds = () => [...handlers];
