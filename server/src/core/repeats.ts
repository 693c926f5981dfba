import { fingerprint } from './secrets.ts';
import type { Caller } from './shopContext.ts';
import type { ShopServer } from './shopServer.ts';

const RETRY_MS = 5 * 60_000;

interface Addition {
  staffId: string;
  contents: string;
  answer: unknown;
  at: number;
}

/** The last addition to each list, by shop and path. In memory only: a PIN among the contents could be guessed from their digest. */
const additions = new WeakMap<ShopServer, Map<string, Addition>>();

function additionsOf(server: ShopServer): Map<string, Addition> {
  const known = additions.get(server) ?? new Map<string, Addition>();
  additions.set(server, known);
  return known;
}

const keyOf = ({ shopId }: Pick<Caller, 'shopId'>, path: string) => `${shopId} ${path}`;

/**
 * For records that the client gives no id: the same contents again, from the same person within five minutes, are a
 * retry whose first answer was lost. Any other write to the list, or to one of its records, ends that.
 */
export function findRepeat(server: ShopServer, caller: Caller, path: string, body: unknown): Addition | undefined {
  const last = additionsOf(server).get(keyOf(caller, path));
  const isRepeat =
    last?.staffId === caller.staff.id &&
    last.contents === fingerprint(body) &&
    server.now().getTime() - last.at < RETRY_MS;
  return isRepeat ? last : undefined;
}

export function noteWrite(server: ShopServer, caller: Pick<Caller, 'shopId'>, path: string): void {
  const written = keyOf(caller, path);
  const known = additionsOf(server);
  for (const list of known.keys()) if (written.startsWith(list)) known.delete(list);
}

export function noteAddition(server: ShopServer, caller: Caller, path: string, body: unknown, answer: unknown): void {
  const addition = { staffId: caller.staff.id, contents: fingerprint(body), answer, at: server.now().getTime() };
  additionsOf(server).set(keyOf(caller, path), addition);
}
