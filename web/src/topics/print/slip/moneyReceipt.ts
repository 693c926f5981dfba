/*
 * Builds the paper for money received, taken as an advance or paid back, all from one layout. The
 * `kind` picks the title and decides the wording for the party, the advance balance and the thanks
 * at the foot. Payments fill the table, followed by the total in words, the customer's remaining
 * balances and the signatures.
 */
import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import { printRupees } from '../format.ts';
import { block, bold, labelled } from '../html.ts';
import { labelsIn } from '../labels.ts';
import { paymentModeLabel } from '../paymentModes.ts';
import { gridTable } from '../table.ts';
import { MONEY_RECEIPT_LABELS } from './moneyReceiptLabels.ts';
import {
  signedBy,
  slipDocument,
  slipKeyValueTable,
  slipNote,
  type SlipOptions,
  type SlipShop,
  slipShopHeader,
  slipSignatures,
  slipTitle,
  slipTotals,
} from './slipKit.ts';
import { formatSlipDate } from './slipLabels.ts';

export interface MoneyReceiptDocument {
  /**
   * Also serves as the label key for the title, so a new kind needs an entry in the label table.
   */
  kind: 'RECEIPT' | 'ADVANCE' | 'REFUND';
  number: string;
  date: string;
  partyName?: string | null;
  partyPhone?: string | null;
  /** What the money is against, such as a bill number. */
  against?: string | null;
  /**
   * One entry for each way of paying, so a sum split between cash and another mode prints as two
   * rows.
   */
  payments: readonly { mode: string; txnRef?: string | null; amount: number }[];
  /**
   * In paise, like each payment's `amount`. It is printed in figures and in words as given, so the
   * caller must make it agree with the payments.
   */
  total: number;
  /** The customer's balances after this voucher. */
  balances?: { UDHAAR?: number | null; ADVANCE?: number | null; CREDIT_NOTE?: number | null } | null;
  note?: string | null;
  staffName?: string | null;
  cancelled?: boolean;
}

export function moneyReceiptHtml(receipt: MoneyReceiptDocument, shop: SlipShop, { paper, lang }: SlipOptions): string {
  const label = labelsIn(MONEY_RECEIPT_LABELS, lang);
  const { kind, balances, cancelled } = receipt;
  // The three balances share this form. Of them, udhaar is listed even at zero, while a credit
  // note balance of exactly 0 is dropped on every kind, and an advance of 0 only on a RECEIPT. A
  // balance that is missing is not 0 and does not drop its row.
  const balance = (paise: number | null | undefined) => bold(printRupees(paise));

  return slipDocument(paper, lang, `${label(kind)} ${receipt.number}`, [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label(kind), lang, cancelled),
    slipKeyValueTable([
      [label('no'), receipt.number],
      [label('date'), formatSlipDate(receipt.date, lang)],
      [label(kind === 'REFUND' ? 'to' : 'from'), receipt.partyName],
      [label('phone'), receipt.partyPhone],
      [label('against'), receipt.against],
    ]),
    gridTable({
      rows: receipt.payments,
      totalLabel: label('total'),
      columns: [
        { head: label('mode'), className: 'whole', cell: (payment) => paymentModeLabel(payment.mode, lang) },
        { head: label('ref'), cell: (payment) => payment.txnRef },
        {
          head: label('amount'),
          className: 'r',
          cell: (payment) => printRupees(payment.amount),
          total: printRupees(receipt.total),
        },
      ],
    }),
    block('words', labelled(label('words'), amountInWordsWholeRupees(receipt.total, lang))),
    slipTotals([
      [label('udhaar'), balance(balances?.UDHAAR)],
      // An advance that is used up is news only on the papers that are about advances.
      (kind !== 'RECEIPT' || balances?.ADVANCE !== 0) && [label('advance'), balance(balances?.ADVANCE)],
      balances?.CREDIT_NOTE !== 0 && [label('cn'), balance(balances?.CREDIT_NOTE)],
    ]),
    slipNote(label('note'), receipt.note),
    slipSignatures(label('customer'), signedBy(label('forShop'), receipt.staffName)),
    block('foot', kind !== 'REFUND' && !cancelled && label('thanks')),
  ]);
}
