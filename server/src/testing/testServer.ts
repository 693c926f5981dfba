import { afterAll, afterEach, beforeAll } from 'vitest';
import { newSecret } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { startServer } from '#core/startServer.ts';
import { authenticate } from '#core/tokens.ts';
import { transact } from '#core/transact.ts';
import { openShop, type Actor, type ShopOptions } from './testShop.ts';

/** Called at the top of a test file: a real server, in memory unless given a folder, for that file's tests. */
export function testServer(dataFolder: string | null = null) {
  const reviewCode = newSecret();
  let running: Awaited<ReturnType<typeof startServer>>;
  let clockOffset = 0;
  const now = () => new Date(Date.now() + clockOffset);

  beforeAll(async () => {
    running = await startServer({ host: '127.0.0.1', port: 0, reviewCode, dataFolder, pageFolder: null, now });
  });
  afterEach(() => {
    clockOffset = 0;
  });
  afterAll(() => running.close());

  return {
    reviewCode,
    get url() {
      return running.url;
    },

    openShop: (options?: ShopOptions) => openShop(running.url, reviewCode, options),

    /** Works on the records directly, as that person, in one transaction. */
    inShop<T>(actor: Actor, work: (shop: ShopContext) => T): T {
      const { server } = running;
      return transact(
        server,
        server.db.transaction(() => authenticate(server, actor.session.tokens.accessToken)),
        work,
      );
    },

    /** Moves the server's clock until the test ends. A sign-in lasts an hour: set the clock before opening the shop. */
    setClock(instant: string): void {
      clockOffset = Date.parse(instant) - Date.now();
    },
    now: () => now().toISOString(),
    passMinutes(minutes: number): void {
      clockOffset += minutes * 60_000;
    },
  };
}
