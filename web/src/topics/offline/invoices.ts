import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { isApiErrorCode } from '#platform/apiError.ts';
import { apiGet, apiPost, observePosts } from '#platform/http.ts';
import { t } from '#platform/messages.ts';
import { fetchShop } from '#platform/shop.ts';
import { printOutboxEntry } from '#topics/print/printBill.ts';
import { lowerOfflineStock, registerCatalogueSnapshots } from './catalogue.ts';
import { registerOutboxKind, type OfflineSerialState, type UsedSerial } from './kinds.ts';
import { offlineState } from './offlineState.ts';
import { closingGaps, saveUnderClaim } from './onlineSave.ts';
import { addToOutbox, readOutbox } from './outbox.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope } from './scope.ts';
import { watchOnlineSave } from './serials.ts';
import { readSnapshot, registerSnapshot } from './snapshots.ts';
import { runSendPass } from './sync.ts';

const INVOICE_KIND = 'INVOICE';
const SHOP_SNAPSHOT = 'billing.shop';

/** A number that has been used meanwhile leaves no gap either. */
async function voidSerial(request: VoidNumberRequest): Promise<void> {
  await apiPost('/sales/void-number', request).catch((error: unknown) => {
    if (!isApiErrorCode(error, 'NUMBER_ALREADY_USED')) throw error;
  });
}

const inSeries = <Answer>(entry: OutboxEntry, request: () => Promise<Answer>) =>
  closingGaps(entry, request, (serial) => voidSerial({ serial, date: entry.date, reason: t('errors.NETWORK') }));

const voidNumber = (entry: OutboxEntry, reason: string) =>
  inSeries(entry, () => voidSerial({ serial: entry.serial, date: entry.date, reason }));

async function sendInvoice(entry: OutboxEntry): Promise<void> {
  const { invoice } = await inSeries(entry, () => apiPost<SavedInvoice>('/sales/invoices', entry.body));
  // An online attempt had gone through, and the store could not keep its claim. The number drawn since would stay
  // a gap that holds back every later bill, so it is cancelled, with the real number as the reason.
  if (invoice.serial < entry.serial) await voidNumber(entry, invoice.number);
}

/** Saves a bill on the server. Should no answer come, the same cart saved offline gets the number it was booked under. */
export const saveOnlineInvoice = (cart: SaveInvoiceRequest) =>
  saveUnderClaim(INVOICE_KIND, cart.id, () => apiPost<SavedInvoice>('/sales/invoices', cart));

/** Makes the retail bill a document that can be saved without the server. The root calls it at start-up. */
export function registerOfflineInvoices(): void {
  registerCatalogueSnapshots();
  registerSnapshot(SHOP_SNAPSHOT, fetchShop);
  registerOutboxKind(INVOICE_KIND, {
    send: sendInvoice,
    voidNumber,
    nextNumber: () => apiGet<OfflineSerialState>('/sales/next-number').catch(() => null),
    onlinePath: /\/sales\/invoices$/,
    onlineSerial: (answer: { invoice?: Partial<UsedSerial> } | null) => answer?.invoice,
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

interface OfflineInvoiceInput {
  cart: SaveInvoiceRequest;
  /** What the cashier was shown; the server refuses the bill rather than book another amount. */
  total: number;
  prefix: string;
  print(number: string, date: string): BillPrintRecord;
}

/** Gives the bill its final number and puts it into the outbox. Saving the same cart again changes nothing. */
export async function saveOfflineInvoice({ cart, total, prefix, print }: OfflineInvoiceInput) {
  const scope = currentScope();
  const { entry, added } = await addToOutbox(
    {
      kind: INVOICE_KIND,
      id: cart.id,
      prefix,
      contents: ({ number, date, serial }) => ({
        amount: total,
        body: { ...cart, date, proposedSerial: serial, expectTotal: total },
        print: withoutAccessToken(print(number, date)),
      }),
    },
    scope,
  );
  // The bill is saved. A stock figure that stays too high is no reason to tell the cashier otherwise.
  if (added) await lowerOfflineStock(scope, cart.lines).catch(() => undefined);
  return { number: entry.number, date: entry.date, entry };
}

/**
 * Sends the waiting bills and answers whether none is left. While one is, a new bill must queue behind it: the
 * server would give an online save the number that is already printed on the waiting one.
 */
export async function sendWaitingBills(): Promise<boolean> {
  const scope = currentScope();
  const noBillIn = (outbox: OutboxEntry[]) => !outbox.some((entry) => entry.kind === INVOICE_KIND);
  try {
    if (noBillIn(await readOutbox(scope))) return true;
    await runSendPass(scope);
    return noBillIn(await readOutbox(scope));
  } catch {
    // A broken store must not stop online billing as well; go by what this page saw last.
    return noBillIn(offlineState.getState().outbox);
  }
}
