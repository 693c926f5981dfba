import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { ApiError, isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { knowsAdditions } from '#platform/booksState.ts';
import { apiGet, apiPost, observePosts } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { fetchShop } from '#platform/shop.ts';
import { printOutboxEntry } from '#topics/print/printBill.ts';
import { registerCatalogueSnapshots } from './catalogue.ts';
import { type BookedDocument, registerOutboxKind, type OfflineSerialState, type UsedSerial } from './kinds.ts';
import { readOutbox } from './outbox.ts';
import { type OutboxEntry, standsAlone } from './outboxEntry.ts';
import { currentScope } from './scope.ts';
import { watchOnlineSave } from './serials.ts';
import { checkServerHealth } from './serverHealth.ts';
import { readSnapshot, registerSnapshot } from './snapshots.ts';
import { lastOutbox } from './storedOutbox.ts';
import { runSendPass } from './sync.ts';

export const INVOICE_KIND = 'INVOICE';
const SHOP_SNAPSHOT = 'billing.shop';
export const SAVE_PATH = '/sales/invoices';
/** A bill is stored before it goes out, and is booked once however often it does. So no queue waits long for a dead line. */
export const SAVE_OPTIONS = { timeout: 6000 };

/** What another server may not know, and might refuse a bill for, goes only to one that has shown that it does. */
async function asKnownToServer(request: Partial<SaveInvoiceRequest>): Promise<object> {
  // After a start, nothing may have been heard of it yet.
  if (!knowsAdditions() && !(await checkServerHealth())) throw new ApiError('NETWORK', 0);
  const { prefix: _prefix, soldAt: _soldAt, asMade: _asMade, ...plain } = request;
  return knowsAdditions() ? request : plain;
}

async function voidNumber({ serial, prefix, date }: OutboxEntry, reason: string): Promise<void> {
  const request: VoidNumberRequest = { serial, date, reason };
  await apiPost('/sales/void-number', { ...request, ...(await asKnownToServer({ prefix })) });
}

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
  // Nobody is asked for an approval from here: other windows wait for this to end.
  const options = { ...SAVE_OPTIONS, approvalId: entry.approvalId ?? null };
  const post = async (body: object) =>
    apiPost<BillAnswer>(entry.path ?? SAVE_PATH, await asKnownToServer(body), options);
  const answer = await post(entry.body).catch(async (error: unknown) => {
    if (isApiErrorCode(error, 'ID_CONFLICT')) earlier = await findBooked(entry);
    if (earlier) return { invoice: earlier };
    // The cashier was told to take no more money, and has served others since.
    if (entry.bodyOnceGone && !entry.untold && !isOutcomeUnknown(error)) return post(entry.bodyOnceGone);
    throw error;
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

export const readOfflineShop = (scope = currentScope()) => readSnapshot<Shop>(SHOP_SNAPSHOT, scope);

/** The bill that keeps the server from numbering new ones, because it was refused. */
export const findRefusedBill = (outbox: OutboxEntry[]) =>
  outbox.find(({ kind, status }) => kind === INVOICE_KIND && status === 'FAILED');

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
    // A broken store must not stop online billing as well; go by what it held last.
    return noBillIn(lastOutbox(scope));
  }
}
