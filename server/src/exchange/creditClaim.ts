import { randomUUID } from 'node:crypto';
import type { ClaimDecision } from '@mirvo/domain/api/claims.ts';
import { roundHalfAway } from '@mirvo/domain/gst.ts';
import type { StoredClaim } from '#claims/records.ts';
import { requireOpenDay, totalOf } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoices } from '#sales/records.ts';
import { moneyLeftIn } from './moneyInBill.ts';
import { creditNoteOf, settleSurplus, storeNote } from './postExchange.ts';
import { payOtherDues, udhaarToSetOff, type ExchangeQuote } from './quoteExchange.ts';
import type { StoredCreditNote } from './records.ts';
import { exchangeWindow } from './returnableBills.ts';
import { countAsBack } from './returnedPairs.ts';
import { creditOnBill, creditWithoutBill, type Credit } from './valueReturns.ts';

/** What the exchange desk would give for the pair. */
export function worthOf(shop: ShopContext, claim: Pick<StoredClaim, 'invoiceId' | 'invoiceLineId'>): Credit {
  const returned = { invoiceLineId: claim.invoiceLineId ?? undefined, qty: 1 };
  return creditOnBill(shop, invoices.get(shop, claim.invoiceId ?? ''), [
    { ...returned, reason: 'DEFECT', condition: 'DAMAGED' },
  ]);
}

/** A part of what a pair is worth. One that stays with its customer is no pair that came back. */
function partOf(credit: Credit, total: number, isBack: boolean): Credit {
  if (isBack && total === credit.total) return credit;
  const part = (amount: number) => roundHalfAway((amount * total) / credit.total);
  const lines = credit.lines.map((line) => {
    const tax = { cgst: part(line.cgst), sgst: part(line.sgst), igst: part(line.igst) };
    const gst = tax.cgst + tax.sgst + tax.igst;
    const pair = isBack ? { worth: line.total } : { qty: 0, cost: 0 };
    return { ...line, ...tax, gst, taxable: part(line.total) - gst, total: part(line.total), ...pair };
  });
  return { lines, total };
}

type Payout = Pick<ClaimDecision, 'amount' | 'refund' | 'takePair'>;

/**
 * Credit clears what is still owed on the bill first. So does a pair that comes back for money, of which no more is due
 * than `paid` for it; and who keeps an unpaid pair gets none. The rest of a pair that points paid for stays credit.
 */
function settle(
  { worth, owed, paid, hasAccount }: { worth: number; owed: number; paid: number; hasAccount: boolean },
  { amount, refund, takePair: isBack }: Payout,
) {
  const money = totalOf(refund);
  const asMoney = isBack ? paid - owed : owed > 0 ? 0 : paid;
  const most = money > 0 ? asMoney : worth;
  const given = money || amount;
  if (given > worth) throw refusal('CLAIM_ABOVE_WORTH', { worth });
  if (given > most) throw refusal('REFUND_MISMATCH', { refund: most, given });
  const total = money === 0 || !isBack ? given : hasAccount && money === most ? worth : money + owed;
  const udhaarAdjusted = Math.min(total - money, owed);
  return { total, udhaarAdjusted, refund: money, balance: total - udhaarAdjusted - money };
}

/** Gives credit or money for the pair of a claim as the exchange desk does, with a credit note at its bill's rates. */
export function creditClaim(shop: ShopContext, claim: StoredClaim, payout: Payout): StoredCreditNote {
  const { id: claimId, variantId, customerId } = claim;
  const invoice = claim.invoiceId ? invoices.get(shop, claim.invoiceId) : null;
  const customer = customerId ? customers.get(shop, customerId) : null;
  const unitPrice = totalOf(payout.refund) || payout.amount;
  const worth = invoice
    ? worthOf(shop, claim)
    : creditWithoutBill(shop, customer, [
        { variantId: variantId ?? undefined, unitPrice, qty: 1, reason: 'DEFECT', condition: 'DAMAGED' },
      ]);
  const paid = invoice ? Math.min(worth.total, moneyLeftIn(shop, invoice)) : worth.total;
  const owed = udhaarToSetOff(shop, invoice, paid);
  const settled = settle({ worth: worth.total, owed, paid, hasAccount: !!customerId }, payout);
  const money = paid - settled.udhaarAdjusted - settled.refund;
  const { total, ...settlement } = payOtherDues(shop, customerId, settled, money);
  const credit = partOf(worth, total, payout.takePair);
  requireOpenDay(shop, shop.today);

  const quote: ExchangeQuote = {
    invoice,
    customer,
    locationId: defaultLocation(shop).id,
    taxMode: invoice?.taxMode ?? (shop.settings.gstMode === 'REGULAR' ? 'GST' : 'NONE'),
    withinWindow: !invoice || exchangeWindow(shop, invoice).status === 'WITHIN',
    credit,
    newBill: null,
    moneyOnExchange: 0,
    settlement: { ...settlement, credit: total, newTotal: 0, toPay: 0, needsCustomer: false, settle: 'CREDIT' },
    approvals: [],
  };
  const request = { id: randomUUID(), refund: payout.refund, notes: null };
  const note: StoredCreditNote = { ...creditNoteOf(shop, quote, request), reason: 'DEFECT', claimId };
  settleSurplus(shop, note, request);
  for (const line of credit.lines) countAsBack(shop, line);
  return storeNote(shop, note, credit);
}
