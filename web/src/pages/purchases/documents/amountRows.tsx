/*
 * Turns the amounts of a bill into rows for a `DefinitionList`. The builders nest: a bill takes in
 * the tax rows and ends with the total, and rows for amounts of 0 become false, which the list
 * leaves out. Row order is the order on screen.
 */
import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { BillAmounts, GstSlab } from '@mirvo/domain/api/purchases.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import type { DefinitionRow } from '#ui/DefinitionList.tsx';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

/** A row of a `DefinitionList` that is left out while its amount is 0. */
export const rowUnlessZero = (label: string, amount: number | null | undefined): DefinitionRow =>
  Boolean(amount) && [label, formatRupees(amount)];

/**
 * The keys are needed because a row is an array, and React wants one on each element in it.
 */
export const totalRow = (label: string, amount: number, color?: string): DefinitionRow => [
  <b key="label">{label}</b>,
  <MoneyText key="amount" value={amount} bold size={18} color={color} />,
];

/**
 * The taxable amount stays even at 0. GST is charged either as CGST and SGST or as IGST, so the
 * unused heads drop out as zeros.
 */
export const taxRows = ({ taxable, cgst, sgst, igst }: TaxRow): DefinitionRow[] => [
  [t('purchases.taxable'), formatRupees(taxable)],
  rowUnlessZero(t('purchases.cgst'), cgst),
  rowUnlessZero(t('purchases.sgst'), sgst),
  rowUnlessZero(t('purchases.igst'), igst),
];

/**
 * Gross hangs on the discount, not on its own amount: without a discount neither row is shown. A
 * negative round-off stays, as only 0 is left out.
 */
export const billRows = (bill: Omit<BillAmounts, 'slabs'>): DefinitionRow[] => [
  Boolean(bill.discount) && [t('purchases.form.gross'), formatRupees(bill.gross)],
  Boolean(bill.discount) && [t('purchases.form.discount'), `− ${formatRupees(bill.discount)}`],
  ...taxRows(bill),
  rowUnlessZero(t('purchases.form.freight'), bill.freight),
  rowUnlessZero(t('purchases.form.other'), bill.otherCharges),
  rowUnlessZero(t('purchases.form.chargesGst'), bill.chargesGst),
  rowUnlessZero(t('purchases.form.roundOff'), bill.roundOff),
  totalRow(t('purchases.form.billTotal'), bill.total),
];

export const slabRows = (slabs: readonly GstSlab[]): DefinitionRow[] =>
  slabs.map(({ rateBp, taxable, gst }) => [joinParts(formatPercent(rateBp), formatRupees(taxable)), formatRupees(gst)]);
