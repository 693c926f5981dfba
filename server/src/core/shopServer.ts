import type { SocketEventName } from '@mirvo/domain/events.ts';
import type { Database } from './database.ts';

/** What every request shares. */
export interface ShopServer {
  readonly db: Database;
  readonly reviewCode: string;
  /** Where the server may keep files of its own; null when it runs in memory. */
  readonly dataFolder: string | null;
  now(): Date;
  announce(shopId: string, event: SocketEventName, payload: object): void;
}
