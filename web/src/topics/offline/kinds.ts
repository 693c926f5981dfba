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

/** All that the outbox knows about one kind of document. */
export interface OutboxKindHandler {
  send(entry: OutboxEntry): Promise<unknown>;
  /** Tells the server that the entry's number is cancelled. */
  voidNumber?(entry: OutboxEntry, reason: string): Promise<unknown>;
  /** Null when the server cannot be asked. */
  nextNumber?(): Promise<OfflineSerialState | null>;
  /** Matches the path of the POST that saves this kind online. */
  onlinePath?: RegExp;
  /** The number that the server gave, from the answer to that POST. */
  onlineSerial?(answer: unknown): Partial<UsedSerial> | null | undefined;
  print?(entry: OutboxEntry): Promise<void>;
}

const handlers = new Map<string, OutboxKindHandler>();

export const registerOutboxKind = (kind: string, handler: OutboxKindHandler) => void handlers.set(kind, handler);
export const findOutboxKind = (kind: string) => handlers.get(kind);
export const outboxKinds = () => [...handlers];
