import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import type { CommitExchangeRequest, ExchangeResult } from '@mirvo/domain/api/exchange.ts';
import type { InvoiceView, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { ApiError, isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { apiGet, apiPost, observePosts } from '#platform/http.ts';
import { errorMessage } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { fetchShop } from '#platform/shop.ts';
import { printOutboxEntry } from '#topics/print/printBill.ts';
import { lowerOfflineStock, registerCatalogueSnapshots } from './catalogue.ts';
import { sendFromOutbox, type SendOutcome } from './firstSend.ts';
import { type BookedDocument, registerOutboxKind, type OfflineSerialState, type UsedSerial } from './kinds.ts';
import { offlineState } from './offlineState.ts';
import { addToOutbox, type NewEntry, readOutbox } from './outbox.ts';
import { type OutboxEntry, standsAlone } from './outboxEntry.ts';
import { currentScope } from './scope.ts';
import { watchOnlineSave } from './serials.ts';
import { readSnapshot, registerSnapshot } from './snapshots.ts';
import { isUnderWay, whileUnderWay } from './storedOutbox.ts';
import { discardOutboxEntry, runSendPass } from './sync.ts';
import { withBillNumberTurn } from './writeQueue.ts';

const INVOICE_KIND = 'INVOICE';
/** For an answer that a cashier waits for, about a bill that is safe already. */
const PATIENCE_MS = 3000;
const SHOP_SNAPSHOT = 'billing.shop';
const SAVE_PATH = '/sales/invoices';
const EXCHANGE_PATH = '/aftersales/exchange';

const voidNumber = ({ serial, date }: OutboxEntry, reason: string) =>
  apiPost('/sales/void-number', { serial, date, reason } satisfies VoidNumberRequest);

type BookedBill = Partial<BookedDocument & UsedSerial> | null | undefined;
/** An exchange answers with its new bill among other things, and with less of it. */
type BillAnswer = { invoice: BookedBill } | { exchange?: { invoice?: BookedBill } | null };
const billIn = (answer: BillAnswer) => ('invoice' in answer ? answer : answer.exchange)?.invoice;

export const fetchInvoice = (id: string) => apiGet<InvoiceView>(path`/sales/invoices/${id}`);

/** A bill's number ends with its serial, which not every answer names. */
const serialIn = (number: string) => Number(/\d+$/.exec(number)?.[0] ?? 0);

/** Null as well for somebody who may not see bills. */
async function findBooked({ id }: OutboxEntry): Promise<BookedDocument | null> {
  try {
    const { number, total } = (await fetchInvoice(id)).invoice;
    return { number, total, serial: serialIn(number) };
  } catch (error) {
    if (isOutcomeUnknown(error)) throw error;
    return null;
  }
}

async function sendInvoice(entry: OutboxEntry): Promise<BookedDocument> {
  let earlier: BookedDocument | null = null;
  const answer = await apiPost<BillAnswer>(entry.path ?? SAVE_PATH, entry.body).catch(async (error: unknown) => {
    if (isApiErrorCode(error, 'ID_CONFLICT')) earlier = await findBooked(entry);
    if (!earlier) throw error;
    return { invoice: earlier };
  });
  const { number = entry.number, total = entry.amount } = billIn(answer) ?? {};
  const serial = serialIn(number);
  // An online attempt had gone through that the store could not remember. The number drawn since would stay a gap
  // that holds back every later bill, so it is cancelled, with the real number as the reason.
  if (standsAlone(entry) && serial < entry.serial) {
    await voidNumber(entry, number).catch((error: unknown) => {
      if (!isApiErrorCode(error, 'NUMBER_ALREADY_USED')) throw error;
    });
  }
  return { number, serial, total, differs: earlier !== null };
}

/** Makes the retail bill a document that can be saved without the server. The root calls it at start-up. */
export function registerOfflineInvoices(): void {
  registerCatalogueSnapshots();
  registerSnapshot(SHOP_SNAPSHOT, fetchShop);
  registerOutboxKind(INVOICE_KIND, {
    send: sendInvoice,
    voidNumber,
    findBooked,
    nextNumber: () => apiGet<OfflineSerialState>('/sales/next-number').catch(() => null),
    onlinePath: /\/(sales\/invoices|aftersales\/exchange)$/,
    onlineSerial: (answer: BillAnswer | null) => answer && billIn(answer),
    print: printOutboxEntry,
  });
  observePosts(watchOnlineSave);
}

export const readOfflineShop = () => readSnapshot<Shop>(SHOP_SNAPSHOT);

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
  /** What the cashier was shown; the server refuses a bill made offline rather than book another amount. */
  total: number;
  prefix: string;
  print?(number: string, date: string): BillPrintRecord;
  /** What keeps the device from answering for this bill without the server. */
  needsServer: ApiError | null;
  /** The server has said that it will ask for the owner's approval. */
  needsApproval: boolean;
}

function newEntry({ request, total: amount, prefix, print, needsServer }: BillToSave): NewEntry {
  return {
    kind: INVOICE_KIND,
    id: request.id,
    prefix,
    contents({ number, date, serial }) {
      const alone = { ...request, couponCode: null, date, proposedSerial: serial, expectTotal: amount };
      return {
        amount,
        // Without a number of its own, a bill is sent again just as it went out.
        body: needsServer || serial === 0 ? request : alone,
        print: print && withoutAccessToken(print(number, date)),
      };
    },
  };
}

/** The bill that keeps the server from numbering new ones, because it was refused. */
export const findRefusedBill = (outbox: OutboxEntry[]) =>
  outbox.find(({ kind, status }) => kind === INVOICE_KIND && status === 'FAILED');

function heldUpError(): ApiError | null {
  const refused = findRefusedBill(offlineState.getState().outbox);
  return refused ? new ApiError('BILL_HELD_UP', 0, { number: refused.number }) : null;
}

async function saveWithoutServer(bill: BillToSave): Promise<SendOutcome<never>> {
  const heldUp = bill.needsServer || bill.needsApproval ? heldUpError() : null;
  if (heldUp ?? bill.needsServer) throw heldUp ?? bill.needsServer;
  const { entry, added } = await addToOutbox(newEntry(bill));
  return { entry, earlier: !added };
}

const saveInTurn = <T>(id: string, save: () => Promise<T>) => whileUnderWay(id, () => withBillNumberTurn(save));

/** Saves a bill on the server, or in the outbox if that cannot be reached or does not answer. */
export function saveInvoice(bill: BillToSave): Promise<SendOutcome<SavedInvoice>> {
  const { request } = bill;
  return saveInTurn(request.id, async () => {
    // While a bill waits, the server would give this one the number that is printed on that.
    const sendNow = offlineState.getState().online && (await sendWaitingBills());
    const outcome = sendNow
      ? await sendFromOutbox(newEntry(bill), () => apiPost<SavedInvoice>(SAVE_PATH, request))
      : await saveWithoutServer(bill);
    if ('answer' in outcome || outcome.earlier) return outcome;
    // The bill is saved. A stock figure that stays too high is no reason to tell the cashier otherwise.
    await lowerOfflineStock(currentScope(), request.lines).catch(() => undefined);
    // Only the server knows what becomes of this one, and often just its answer was lost.
    if (bill.needsServer) return { entry: (await askAbout(request.id)) ?? outcome.entry, earlier: false };
    return outcome;
  });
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

/** An exchange whose new bill takes this device's next number, so that it must observe the order of the bills too. */
export function saveExchange(request: CommitExchangeRequest, newInvoiceId: string, prefix: string) {
  const body = { ...request, newInvoiceId };
  const post = (contents: object) => apiPost<ExchangeResult>(EXCHANGE_PATH, contents);
  return saveInTurn(newInvoiceId, async () => {
    if (!(await sendWaitingBills())) throw heldUpError() ?? new ApiError('NETWORK', 0);
    const contents = () => ({ amount: request.expectTotal ?? 0, path: EXCHANGE_PATH, body });
    const outcome = await sendFromOutbox({ kind: INVOICE_KIND, id: newInvoiceId, prefix, contents }, () => post(body));
    if ('answer' in outcome) return outcome.answer;
    // What went out first is what the books hold by now, whatever was changed on the screen since.
    if (outcome.earlier) return post(outcome.entry.body);
    throw new ApiError('SAVE_UNANSWERED', 0);
  });
}

/**
 * Sends the waiting bills and answers whether none is left. While one is, a new bill must queue behind it: the
 * server would give an online save the number that is already printed on the waiting one.
 */
export async function sendWaitingBills(): Promise<boolean> {
  const scope = currentScope();
  const noBillIn = (outbox: OutboxEntry[]) =>
    !outbox.some(({ kind, status }) => kind === INVOICE_KIND && status !== 'BOOKED');
  try {
    if (noBillIn(await readOutbox(scope))) return true;
    await runSendPass(scope);
    return noBillIn(await readOutbox(scope));
  } catch {
    // A broken store must not stop online billing as well; go by what this page saw last.
    return noBillIn(offlineState.getState().outbox);
  }
}
