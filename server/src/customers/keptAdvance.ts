import { totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { unpaidUdhaar } from './udhaar.ts';

const TYPE = 'CANCEL_UDHAAR_PAID';

function moveToAdvance(shop: ShopContext, source: JournalSource, partyId: string, amount: number): number {
  for (const account of ['UDHAAR', 'ADVANCE'] as const)
    customerLedger.post(shop, source, { partyId, account, type: TYPE, amount });
  return amount;
}

/** Udhaar that was collected before its bill was cancelled is the customer's money: it becomes their advance. */
export function keepCollected(shop: ShopContext, source: JournalSource, customerId: string, billed: number): number {
  const collected = -customerLedger.balances(shop, customerId).UDHAAR;
  return moveToAdvance(shop, source, customerId, Math.max(0, Math.min(billed, collected)));
}

/** When such money is itself taken back, so is the advance. What was spent of that by then stays a debt. */
export function takeKeptBack(shop: ShopContext, source: JournalSource, customerId: string): void {
  const lost = totalOf(unpaidUdhaar(shop, customerId).filter(({ type }) => type === TYPE));
  const left = Math.max(0, customerLedger.balances(shop, customerId).ADVANCE);
  moveToAdvance(shop, source, customerId, -Math.min(lost, left));
}
