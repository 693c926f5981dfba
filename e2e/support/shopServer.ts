import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startServer } from '../../server/src/core/startServer.ts';

const BUILT_PAGE = join(import.meta.dirname, '../../app/renderer');

export type JourneyServer = Awaited<ReturnType<typeof startJourneyServer>>;

/** A shop server of one journey's own, which can be stopped and started again on the same address and data. */
export async function startJourneyServer() {
  const dataFolder = mkdtempSync(join(tmpdir(), 'mirvo-journey-'));
  const reviewCode = randomUUID();
  let clockOffset = 0;
  const now = () => new Date(Date.now() + clockOffset);
  const listen = (port: number) =>
    startServer({ host: '127.0.0.1', port, reviewCode, dataFolder, pageFolder: BUILT_PAGE, now });

  let running: Awaited<ReturnType<typeof listen>> | null = await listen(0);
  const { url } = running;

  async function stop(): Promise<void> {
    await running?.close();
    running = null;
  }

  return {
    url,
    reviewCode,
    dataFolder,
    stop,
    async start(): Promise<void> {
      running ??= await listen(Number(new URL(url).port));
    },
    /** Moves the server's clock on; the browser's stays. */
    passMinutes(minutes: number): void {
      clockOffset += minutes * 60_000;
    },
    async dispose(): Promise<void> {
      await stop();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}
