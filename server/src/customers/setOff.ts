import { KEPT_TYPES } from '@mirvo/domain/journals.ts';
import { totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { afterCustomerBooking, customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { isParty } from './records.ts';
import { unpaidUdhaar } from './udhaar.ts';

/** What was kept as advance though the money for it has since gone back. */
const lostAdvance = (shop: ShopContext, customerId: string) =>
  totalOf(unpaidUdhaar(shop, customerId).filter(({ type }) => KEPT_TYPES.includes(type)));

/**
 * Nobody owes the shop money that it holds of them. What is paid above the dues, or comes free when its bill is cancelled,
 * is kept as advance; and what a party has given pays its bills before any of it is kept.
 */
export function setOff(shop: ShopContext, source: JournalSource, partyId: string): void {
  const { UDHAAR, ADVANCE, CREDIT_NOTE } = customerLedger.balances(shop, partyId);
  if (UDHAAR >= 0 && ADVANCE === 0 && CREDIT_NOTE === 0) return;
  const whole = isParty(shop, partyId);
  const owed = whole || UDHAAR <= 0 ? UDHAAR : Math.min(lostAdvance(shop, partyId), UDHAAR);
  const credit = whole ? CREDIT_NOTE : 0;
  const kept = Math.max(0, ADVANCE + credit - owed);
  const advance = Math.min(kept, Math.max(0, ADVANCE - Math.min(0, owed)));
  const changes = {
    UDHAAR: Math.max(0, owed - ADVANCE - credit) - owed,
    ADVANCE: advance - ADVANCE,
    CREDIT_NOTE: kept - advance - credit,
  };
  if (Object.values(changes).every((change) => change === 0)) return;
  const keptAs = source.refType === 'invoice' ? 'CANCEL_UDHAAR_PAID' : 'KEPT';
  const type = owed < 0 ? keptAs : 'SET_OFF';
  const line = (account: keyof typeof changes) => ({ partyId, account, type, amount: changes[account] }) as const;
  customerLedger.post(shop, source, line('UDHAAR'), line('ADVANCE'), line('CREDIT_NOTE'));
}

afterCustomerBooking.push(setOff);
