/*
 * Connects the bridge's channels to printing, sign-in and the two kinds of store. A request made
 * through the inner `serve` takes one path: the sender is checked, the argument list is parsed by
 * a zod tuple, and then the handler runs with the parsed values. Bad arguments get an answer that
 * suits the channel, which may be an empty one, a failed outcome or a thrown error. The session
 * load is registered apart, because it is a blocking request. The stores are created once, so the
 * channels of one store share its state.
 */
import { z } from 'zod';
import { type Answer, type Requests, SESSION_LOAD } from './bridge.ts';
import { googleSignIn } from './googleSignIn.ts';
import { type Host, type MainWindow, PAPER_NAMES, type Sender } from './host.ts';
import { htmlToPdf, printHtml, savePdf } from './print/documents.ts';
import { printRaw } from './print/raw.ts';
import { createOfflineStores } from './stores/offline.ts';
import { createSecretStores } from './stores/secrets.ts';

/**
 * `window` is a function because the handlers are registered before the window is created and may
 * still be called after it has closed.
 */
interface Shell {
  isOwn(sender: Sender): boolean;
  openExternal(url: string): void;
  window(): MainWindow | undefined;
}

const text = z.string();
/**
 * Accepts null as well as undefined and passes both on as undefined, so handlers meet one form of
 * a missing value.
 */
const optional = <Schema extends z.ZodType>(schema: Schema) =>
  schema.nullish().transform((value) => value ?? undefined);
const millimetres = optional(z.number().min(0).max(5000));
/**
 * The number 12 and the text "12" become the same key, "12".
 */
const storeKey = z.union([text, z.number()]).transform(String);
/**
 * `copies` is lenient where the other members are strict: "3" becomes 3, and "two" falls back to 1
 * without failing the request.
 */
const printOptions = z.object({
  printer: optional(text),
  silent: optional(z.boolean()),
  copies: z.coerce.number().catch(1),
  pageWidthMm: millimetres,
  pageHeightMm: millimetres,
});
const pdfOptions = z.object({ pageWidthMm: millimetres, pageSize: optional(z.enum(PAPER_NAMES)) });
const rawJob = z.object({ printer: optional(text), data: optional(text), encoding: optional(text) });

const notPrinted = () => ({ ok: false, error: 'bad arguments' }) as const;
/** For the requests that have no failure result: a write that was not made must not look as if it was. */
function reject(): never {
  throw new Error('bad arguments');
}

/** Serves every request of the bridge. None can be declared without a check of its sender and its arguments. */
export function serveRequests(host: Host, shell: Shell): void {
  // `Args` is both what the schema yields and what the handler takes, so a handler that does not
  // fit its schema fails to compile.
  function serve<Channel extends keyof Requests, Args extends unknown[]>(
    channel: Channel,
    schema: z.ZodType<Args>,
    onBadArguments: () => Answer<Channel>,
    handle: (...args: Args) => Answer<Channel> | Promise<Answer<Channel>>,
  ) {
    host.serve(channel, async (sender, args) => {
      // This comes before parsing and throws, so a foreign sender gets an error even on channels
      // whose bad arguments give an empty answer.
      if (!shell.isOwn(sender)) throw new Error('not the application page');
      const parsed = schema.safeParse(args);
      return parsed.success ? handle(...parsed.data) : onBadArguments();
    });
  }

  const secrets = createSecretStores(host.folder('userData'), host.encryption);
  const offline = createOfflineStores(host.folder('userData'));
  const none = () => null;
  // The fallback covers two cases: without a window the chain gives undefined, and a failed lookup
  // gives null through `none`.
  const listPrinters = async () => (await shell.window()?.printers().catch(none)) ?? [];

  serve('printers:list', z.tuple([]), () => [], listPrinters);
  serve('print:html', z.tuple([text, optional(printOptions)]), notPrinted, (html, options) =>
    printHtml(host, html, options),
  );
  serve('print:pdf', z.tuple([text, optional(pdfOptions)]), notPrinted, (html, options) =>
    htmlToPdf(host, html, options),
  );
  serve('print:raw', z.tuple([rawJob]), notPrinted, (job) => printRaw(host, job));
  serve('pdf:save', z.tuple([text, optional(text)]), notPrinted, (base64, fileName) =>
    savePdf(host, shell.window(), base64, fileName),
  );
  serve('shell:open', z.tuple([text]), () => {}, shell.openExternal);
  serve('auth:google', z.tuple([text]), none, (clientId) =>
    googleSignIn(clientId, { openInBrowser: host.openInBrowser, focusWindow: () => shell.window()?.focus() }),
  );

  serve('secure:get', z.tuple([storeKey]), none, secrets.secureGet);
  serve('secure:set', z.tuple([storeKey, optional(text)]), reject, secrets.secureSet);
  serve('session:save', z.tuple([optional(text)]), reject, secrets.saveSession);
  // Answers with a plain value and not a promise. A foreign sender gets null here, the same as
  // when no session is stored.
  host.serveBlocking(SESSION_LOAD, (sender) => (shell.isOwn(sender) ? secrets.loadSession() : null));

  // The value may be anything; the offline store turns undefined into null before writing it.
  serve('offline:put', z.tuple([text, storeKey, z.unknown()]), reject, offline.put);
  serve('offline:get', z.tuple([text, storeKey]), none, offline.get);
  serve('offline:all', z.tuple([text]), () => [], offline.all);
  serve('offline:del', z.tuple([text, storeKey]), reject, offline.del);
}
