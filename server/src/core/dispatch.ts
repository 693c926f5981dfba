/*
 * Takes a request from its route to its response. A shop's route first admits the caller by token,
 * right and line, then reads and checks the input, and only then runs the handler in a
 * transaction, where repeated requests are also caught. A public route has no caller or shop: it
 * checks the body and runs its handler in a plain transaction. Either handler may return an
 * AfterCommit, whose work is awaited once the transaction's callback has returned.
 */
import { AfterCommit, jsonAnswer } from './answers.ts';
import { bookOnce } from './once.ts';
import { refusal } from './refusal.ts';
import { addOnce, answerRepeat, forgetAdditions } from './repeats.ts';
import { checked, queryOf, readBody, readInput } from './requestInput.ts';
import { hiddenFrom, requireRight } from './rights.ts';
import type { PublicRoute, ShopRoute } from './route.ts';
import { fingerprint } from './secrets.ts';
import type { Caller, ShopContext } from './shopContext.ts';
import { shops } from './shopRecords.ts';
import type { ShopServer } from './shopServer.ts';
import { authenticate, bearerOf } from './tokens.ts';
import { transact } from './transact.ts';

function admit(server: ShopServer, route: ShopRoute, token: string | undefined): Caller {
  return server.db.transaction(() => {
    const caller = authenticate(server, token);
    requireRight(caller, route.right);
    const { line } = route;
    if (line && !shops.get({ db: server.db, id: caller.shopId }, caller.shopId).settings.lines[line])
      throw refusal('LINE_OFF', { line });
    return caller;
  });
}

function idOf(body: unknown): string | null {
  return typeof body === 'object' && body !== null && 'id' in body && typeof body.id === 'string' ? body.id : null;
}

/**
 * Both `addOnce` and `bookOnce` take their answer through this, so a handler with deferred work, a
 * ready response or a promise fails loudly there.
 */
function plainAnswer(answer: unknown): unknown {
  if (answer instanceof AfterCommit || answer instanceof Response || answer instanceof Promise)
    throw new Error('A once-only route must answer a record');
  return answer;
}

/** Everything that a shop's route gets without asking, in order. */
export async function answerShopRoute(
  server: ShopServer,
  route: ShopRoute,
  request: Request,
  params: Record<string, string>,
): Promise<Response> {
  // The token is taken out of the query here, so it reaches neither the route's query check nor
  // the claim.
  const { access_token: queryToken, ...rawQuery } = queryOf(request);
  const token =
    bearerOf(request.headers.get('authorization') ?? undefined) ?? (route.tokenInQuery ? queryToken : undefined);
  // Admitted before the body is read, so a stranger cannot make the server hold an upload.
  const caller = admit(server, route, token);

  using input = await readInput(server, request, route.upload);
  const body = route.body && checked(route.body, input.body);
  const query = route.query && checked(route.query, rawQuery);
  const address = [route.method, route.path, params];
  const claim = { request: [address, query, body], approvalId: request.headers.get('x-approval-id') ?? undefined };
  const inTransaction = <T>(work: (shop: ShopContext) => T) => transact(server, caller, work, claim);

  // From a client that gives its attempts a key where the body has no id. Of an upload, the file would not be compared.
  const attempt = route.upload ? null : request.headers.get('idempotency-key');

  const { pathname } = new URL(request.url);
  const handleOnce = (shop: ShopContext) => {
    // Of two people who go by the same figures, both may have looked before either wrote.
    const known = request.headers.get('if-match');
    // Without the header nothing is compared. With "12" sent and the state at 13, or with text
    // that is no number, the request is outdated. The refusal waits inside `handle`, so `addOnce`
    // and `bookOnce` come first and decide whether it is run at all.
    const isOutdated = known !== null && Number(known) !== server.db.state;
    const handle = () => {
      if (isOutdated) throw refusal('CHANGED_MEANWHILE');
      return route.handle({ shop, params, body, query, file: input.file });
    };
    const { once = false } = route;
    const id = idOf(body);
    if (once === 'contents' && id === null) return addOnce(shop, pathname, attempt, body, () => plainAnswer(handle()));
    // A 'contents' route whose body does have an id passes both branches and is handled like an
    // ordinary one.
    if (once && once !== 'contents' && id !== null) {
      const contents = [address, typeof once === 'function' ? once(body) : body];
      return bookOnce(shop, id, contents, () => plainAnswer(handle()), request.headers.get('if-none-match') === '*');
    }
    if (route.method !== 'GET') forgetAdditions(shop, pathname);
    return handle();
  };
  const act = () => inTransaction(handleOnce);
  // The staff id is part of the fingerprint, so the same key sent by two people makes two
  // different steps. Without a key the step stays null or empty.
  const step = attempt && fingerprint([caller.staff.id, attempt, claim.request]);
  const first = answerRepeat(server.db, `${caller.shopId}${pathname}`, step, act);
  // Read before the await below, during which other requests may write. The header then tells the
  // state that this answer was made from, and a client's later If-Match is compared with that.
  const { state } = server.db;
  const answer = first instanceof AfterCommit ? await first.work(inTransaction) : first;
  const response = answer instanceof Response ? answer : jsonAnswer(answer, hiddenFrom(caller.staff, route.hide));
  response.headers.set('Books-State', String(state));
  return response;
}

function withoutShop(): never {
  throw new Error('A public route has no shop to work in');
}

export async function answerPublicRoute(
  server: ShopServer,
  route: PublicRoute,
  request: Request,
  address: string,
): Promise<Response> {
  const body = route.body && checked(route.body, await readBody(request));
  const header = (name: string) => request.headers.get(name) ?? undefined;
  const answer = server.db.transaction(() => route.handle({ server, body, header, address }));
  return jsonAnswer(answer instanceof AfterCommit ? await answer.work(withoutShop) : answer);
}
