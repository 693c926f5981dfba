import { refusal } from '#core/refusal.ts';

interface SupplierBill {
  number: string;
  date: string;
  billNo?: string | null;
}

/** People copy a bill's number with or without its blanks. */
const bareNumber = (billNo?: string | null) => billNo?.replace(/\s/g, '').toUpperCase();

/** Refuses a bill that one of the supplier's earlier ones may be, unless the person has said that it is another. */
export function refuseEnteredBill(
  { billNo, allowDuplicateBill }: { billNo?: string | null; allowDuplicateBill?: boolean },
  earlier: () => readonly SupplierBill[],
): void {
  if (!billNo || allowDuplicateBill) return;
  const entered = earlier().find((bill) => bareNumber(bill.billNo) === bareNumber(billNo));
  if (entered) throw refusal('SUPPLIER_BILL_DUPLICATE', { number: entered.number, date: entered.date });
}
