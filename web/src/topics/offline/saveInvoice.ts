import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import type { CommitExchangeRequest, ExchangeResult } from '@mirvo/domain/api/exchange.ts';
import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { financialYearOf, now, todayIst } from '@mirvo/domain/dates.ts';
import { isMoneyMode } from '@mirvo/domain/paymentModes.ts';
import { ApiError, isApiErrorCode } from '#platform/apiError.ts';
import { apiPost, whenApproved } from '#platform/http.ts';
import { errorMessage } from '#platform/messages.ts';
import { lowerOfflineStock } from './catalogue.ts';
import { sendFromOutbox, type SendOutcome } from './firstSend.ts';
import { findRefusedBill, INVOICE_KIND, SAVE_OPTIONS, SAVE_PATH, sendWaitingBills } from './invoices.ts';
import { offlineState } from './offlineState.ts';
import { addToOutbox, type NewEntry, readOutbox } from './outbox.ts';
import { entryFyCode, type ExchangeNote, type OutboxEntry, standsAlone } from './outboxEntry.ts';
import { currentScope } from './scope.ts';
import { isUnderWay, whileUnderWay } from './storedOutbox.ts';
import { discardOutboxEntry } from './sync.ts';
import { withBillNumberTurn } from './writeQueue.ts';

const EXCHANGE_PATH = '/aftersales/exchange';
/** For an answer that a cashier waits for, about a bill that is safe already. */
const PATIENCE_MS = 3000;
/** How long the next customer waits for the bills of the last breakdown to be sent. */
const SEND_PATIENCE_MS = 2000;
/** More of them are not sent in that time, so nobody waits for them at all. */
const MOST_SENT_MEANWHILE = 20;

/** The logo's address carries the staff's token, which must not be stored. Printing adds the one of its day. */
function withoutAccessToken(print: BillPrintRecord): BillPrintRecord {
  if (!print.opts.logoUrl) return print;
  const [address = '', query] = print.opts.logoUrl.split('?');
  const params = new URLSearchParams(query);
  params.delete('access_token');
  return { ...print, opts: { ...print.opts, logoUrl: params.size > 0 ? `${address}?${params}` : address } };
}

export interface BillToSave {
  request: SaveInvoiceRequest;
  asMade?: SaveInvoiceRequest['asMade'];
  /** What the cashier was shown; the server refuses a bill made offline rather than book another amount. */
  total: number;
  prefix: string;
  print?(number: string, date: string): BillPrintRecord;
  /** What keeps the device from answering for this bill without the server. */
  needsServer: ApiError | null;
  /** The server has said that it will ask for the owner's approval. */
  needsApproval: boolean;
  /** The server has said that a pair is not in stock. */
  short: boolean;
}

function newEntry({ request, asMade, total: amount, prefix, print }: BillToSave, needsServer = false): NewEntry {
  return {
    kind: INVOICE_KIND,
    id: request.id,
    prefix,
    contents({ number, date, serial }) {
      const printed = { date, proposedSerial: serial, prefix, expectTotal: amount };
      const asOffline = { ...request, ...printed, soldAt: new Date(now()).toISOString(), asMade };
      const contents = { amount, print: print && withoutAccessToken(print(number, date)) };
      // Without a number of its own, a bill is sent again just as it went out.
      if (serial === 0) return { ...contents, body: request };
      return needsServer
        ? { ...contents, body: request, bodyOnceGone: asOffline }
        : { ...contents, body: { ...asOffline, couponCode: null } };
    },
  };
}

function heldUpError(): ApiError | null {
  const refused = findRefusedBill(offlineState.getState().outbox);
  return refused ? new ApiError('BILL_HELD_UP', 0, { number: refused.number }) : null;
}

async function saveWithoutServer(bill: BillToSave): Promise<SendOutcome<never>> {
  const heldUp = bill.needsServer || bill.needsApproval ? heldUpError() : null;
  if (heldUp ?? bill.needsServer) throw heldUp ?? bill.needsServer;
  const { entry, added } = await addToOutbox(newEntry(bill)).catch((error: unknown) => {
    throw error instanceof ApiError ? error : new ApiError('OFFLINE_NOT_STORED', 0);
  });
  return { entry, earlier: !added };
}

/** Better that the server refuses a bill now than when its customer has gone. */
function mayBeRefused({ request, needsServer, needsApproval, short }: BillToSave): boolean {
  const onBalance = request.payments?.some(({ mode }) => !isMoneyMode(mode));
  return Boolean(needsServer || needsApproval || short || request.couponCode || onBalance);
}

/** The bills that wait are of last year, and only the server has this year's numbers. */
const isNewYear = () =>
  offlineState.getState().outbox.some((entry) => entryFyCode(entry) !== financialYearOf(todayIst()).code);

/** Answers whether no earlier bill waits. A bill that is sure to stand joins a long queue, and does not wait for its end. */
function clearTheWay(bill: BillToSave): Promise<boolean> {
  const cleared = sendWaitingBills();
  if (mayBeRefused(bill) || isNewYear()) return cleared;
  const patience = offlineState.getState().outbox.length > MOST_SENT_MEANWHILE ? 0 : SEND_PATIENCE_MS;
  return Promise.race([cleared, pause(patience).then(() => false)]);
}

/** Saves a bill on the server, or in the outbox if that cannot be reached or does not answer. */
export function saveInvoice(bill: BillToSave): Promise<SendOutcome<SavedInvoice>> {
  const { request } = bill;
  const needsServer = bill.needsServer !== null || bill.needsApproval;

  async function save(approvalId: string | null): Promise<SendOutcome<SavedInvoice>> {
    // While a bill waits, the server would give this one the number that is printed on that.
    const sendNow = offlineState.getState().online && (await clearTheWay(bill));
    if (!sendNow) {
      try {
        return await saveWithoutServer(bill);
      } catch (error) {
        // With the disk full, it goes out as soon as the others have gone.
        const mayGoOut = isApiErrorCode(error, 'OFFLINE_NOT_STORED') && offlineState.getState().online;
        if (!mayGoOut || !(await sendWaitingBills())) throw error;
      }
    }
    return sendFromOutbox({ ...newEntry(bill, needsServer), approvalId }, () =>
      apiPost(SAVE_PATH, request, { ...SAVE_OPTIONS, approvalId }),
    );
  }

  // Other windows may save while the owner is asked.
  const saveWhenApproved = async (approvalId: string | null): Promise<SendOutcome<SavedInvoice>> => {
    const outcome = await withBillNumberTurn(() => save(approvalId));
    if ('entry' in outcome && outcome.earlier) return outcome;
    // The bill is saved. A stock figure that stays too high is no reason to tell the cashier otherwise.
    const lowered = lowerOfflineStock(currentScope(), request.lines).catch(() => undefined);
    if ('answer' in outcome) return outcome;
    await lowered;
    // Only the server knows what becomes of this one, and often just its answer was lost.
    if (!needsServer || standsAlone(outcome.entry)) return outcome;
    return { entry: (await askAbout(request.id)) ?? outcome.entry, earlier: false };
  };
  return whileUnderWay(request.id, () => whenApproved(saveWhenApproved));
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const findEntry = async (id: string) => (await readOutbox()).find((entry) => entry.id === id) ?? null;

/** The entry of a bill that went out, as far as the server says anything within a moment. Fails with a refusal. */
async function askAbout(id: string): Promise<OutboxEntry | null> {
  await Promise.race([sendWaitingBills(), pause(PATIENCE_MS)]);
  const entry = await findEntry(id);
  if (entry?.status !== 'FAILED' || entry.unclear || !entry.untold) return entry;
  const refusal = new ApiError(entry.error ?? 'UNKNOWN', 0, entry.errorDetails ?? undefined);
  if (await discardOutboxEntry(id, errorMessage(refusal))) throw refusal;
  return findEntry(id);
}

/**
 * What became of a bill whose screen was left or reloaded: its entry, or null when nothing of it is left. Fails with
 * the refusal if there was one, and the bill may then be saved afresh.
 */
export async function findOutAbout(id: string): Promise<OutboxEntry | null> {
  // The save may still wait for that of another window, with nothing stored yet.
  while (isUnderWay(id) && !(await findEntry(id))) await pause(100);
  return (await findEntry(id)) && askAbout(id);
}

/** `sent` is what the books hold. After an unanswered attempt that need not be what is on the screen by now. */
export type SavedExchange = ExchangeResult & { sent: CommitExchangeRequest; earlier?: boolean };

/** An exchange whose new bill takes this device's next number, so that it must observe the order of the bills too. */
export function saveExchange(
  request: CommitExchangeRequest,
  newInvoiceId: string,
  prefix: string,
  exchange: ExchangeNote,
): Promise<SavedExchange> {
  const body = { ...request, newInvoiceId };

  async function save(approvalId: string | null): Promise<SavedExchange> {
    const post = (contents: object) => apiPost<ExchangeResult>(EXCHANGE_PATH, contents, { approvalId });
    if (!(await sendWaitingBills())) {
      // What was refused may be its own earlier attempt, which then makes way for this one.
      await askAbout(newInvoiceId);
      throw heldUpError() ?? new ApiError('NETWORK', 0);
    }
    const contents = () => ({ amount: request.expectTotal ?? 0, path: EXCHANGE_PATH, body, exchange });
    const document = { kind: INVOICE_KIND, id: newInvoiceId, prefix, approvalId, contents };
    const outcome = await sendFromOutbox(document, () => post(body));
    if ('answer' in outcome) return { ...outcome.answer, sent: body };
    if (outcome.earlier) {
      const sent = outcome.entry.body as CommitExchangeRequest;
      return { ...(await post(sent)), sent, earlier: true };
    }
    throw new ApiError('SAVE_UNANSWERED', 0);
  }
  return whileUnderWay(newInvoiceId, () => whenApproved((approvalId) => withBillNumberTurn(() => save(approvalId))));
}
