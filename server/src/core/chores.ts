import type { ShopServer } from './shopServer.ts';

type Chore = (server: ShopServer) => void | Promise<void>;

const ROUND_MS = 5 * 60_000;
const chores: Chore[] = [];

/** Called in a module's routes.ts, for work that nobody asks for. It is offered a turn every five minutes. */
export function chore(work: Chore): void {
  chores.push(work);
}

/** Answers the function that stops them. */
export function startChores(server: ShopServer): () => void {
  const timer = setInterval(() => {
    for (const work of chores) {
      const done = async () => work(server);
      done().catch((error: unknown) => logFailure(work.name, error));
    }
  }, ROUND_MS);
  return () => clearInterval(timer);
}

/** For a failure that is not thrown on, and whose cause the person who runs the server should be able to find. */
export function logFailure(what: string, error: unknown): void {
  process.stderr.write(`${what} failed: ${String(error)}\n`);
}
