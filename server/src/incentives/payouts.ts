/*
 * Pays a salesman's incentive out of the shop's money and takes such a payout back. Paying checks
 * the month's statement, books the money out as wages and then stores the payout. Cancelling finds
 * the booking again by the payout's id, reverses it and keeps the record as cancelled, so that the
 * statement still lists it but no longer counts it.
 */
import type { IncentivePayout, IncentivePayoutRequest } from '@mirvo/domain/api/incentives.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, reversePayments } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { INCENTIVE_REF, incentivePayouts } from './records.ts';
import { incentiveStatement } from './statement.ts';

const payoutSource = (id: string): JournalSource => ({ refType: INCENTIVE_REF, refId: id });

export function payIncentive(shop: ShopContext, request: IncentivePayoutRequest): IncentivePayout {
  const { id, staffId, amount, date, fromDate, toDate, note } = request;
  const { name } = staffMembers.get(shop, staffId);
  if (toDate < fromDate) throw refusal('PERIOD_INVALID');
  // Of two people who pay one salesman, each saw the incentive still due.
  const { total, balance } = incentiveStatement(shop, staffId, fromDate.slice(0, 7));
  // Only a month that has earned something can be used up. One with a total of zero or less
  // passes, whatever its balance.
  if (total > 0 && balance <= 0) throw refusal('NOTHING_DUE');
  bookPayments(
    shop,
    { ...payoutSource(id), date, note },
    { direction: 'OUT', category: 'WAGES', payments: [request], partyName: name },
  );
  audit(shop, 'INCENTIVE_PAYOUT', { staff: name, amount, fromDate, toDate }, { entityId: id });
  shop.emit('incentive.changed');
  return incentivePayouts.insert(shop, { ...request, staffName: name, status: 'ACTIVE', cancelReason: null });
}

export function cancelIncentivePayout(shop: ShopContext, id: string, reason: string): IncentivePayout {
  const { status, staffName } = incentivePayouts.get(shop, id);
  // Without this check a second cancel would reverse the money twice.
  if (status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  reversePayments(shop, { ...payoutSource(id), note: reason });
  audit(shop, 'INCENTIVE_PAYOUT_CANCEL', { staff: staffName, reason }, { entityId: id });
  shop.emit('incentive.changed');
  return incentivePayouts.update(shop, id, { status: 'CANCELLED', cancelReason: reason });
}
