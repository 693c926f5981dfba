import type { DateRange } from '@mirvo/domain/dates.ts';
import { totalGst } from '@mirvo/domain/taxRows.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { grouped } from '#reports/table.ts';
import { supplyRows } from './gstr1.ts';
import { inwardDocuments } from './inward.ts';
import { addTax, taxedDocuments } from './outward.ts';

type Heads = Record<'igst' | 'cgst' | 'sgst', number>;

/** Whose spare credit may pay which tax. Central and state tax never pay each other. */
const CROSS_CREDIT = [
  ['igst', 'cgst'],
  ['igst', 'sgst'],
  ['cgst', 'igst'],
  ['sgst', 'igst'],
] as const;

/** What is left to pay in money. Credit that is left over, and any brought from earlier periods, is not kept here. */
export function taxToPay(charged: Heads, credit: Heads): Heads {
  // Where more was returned than sold, what is too much lowers no tax but its own: only credit is ever spare.
  const dueUnder = (head: keyof Heads) => Math.max(charged[head] - credit[head], Math.min(0, -credit[head]));
  const due = { igst: dueUnder('igst'), cgst: dueUnder('cgst'), sgst: dueUnder('sgst') };
  for (const [spare, owed] of CROSS_CREDIT) {
    const used = Math.max(0, Math.min(-due[spare], due[owed]));
    due[spare] += used;
    due[owed] -= used;
  }
  return { igst: Math.max(0, due.igst), cgst: Math.max(0, due.cgst), sgst: Math.max(0, due.sgst) };
}

export function gstr3b(shop: ShopContext, period: DateRange) {
  const [sold, bought] = [taxedDocuments(shop, period), inwardDocuments(shop, period)];
  const outward = addTax(supplyRows(sold));
  const { taxable, ...credit } = addTax(bought.filter(({ eligible }) => eligible));
  const payable = taxToPay(outward, credit);
  const toOtherStates = supplyRows(sold.filter(({ interState, gstin }) => interState && !gstin));
  return {
    outward,
    interStateUnregistered: grouped(
      toOtherStates,
      ({ pos }) => pos,
      (own, { posName }) => ({ posName, ...addTax(own) }),
    ),
    itc: { ...credit, total: totalGst(credit) },
    itcBlocked: totalGst(addTax(bought.filter(({ eligible }) => !eligible))),
    payable: { ...payable, total: totalGst(payable) },
  };
}
