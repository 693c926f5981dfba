/*
 * Turns the codes, notes and references of day-book rows into labels, narration and links. The
 * narration joins the party's name with a note that has been stripped of stock English words, and
 * flowText sums a list of entries into one line of totals.
 */
import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { t } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import type { StaffRights } from '#platform/rights.ts';
import { expenseNote } from '#topics/reports/expenses.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';

export const modeLabel = (mode: PaymentMode) => t(`common.payModes.${mode}`);
export const modeOptions = (modes: readonly PaymentMode[]) => toOptions(modes, modeLabel);
export const categoryLabel = (category: string | null) => translateCodeOrUnknown('money.cat', category);

/** Without the English words and the number that the row already shows in the reader's language. */
function plainNote(note: string): string {
  // The cancel word has to go first, because the document number is matched only at the start of
  // what is left. 'Canceled: RC/26-27/0004: advance' becomes 'RC/26-27/0004: advance' and then
  // 'advance'. Both spellings match, with one l or two.
  const rest = note.replace(/^cancel+ed\b\s*:?\s*/i, '').replace(/^[A-Z]{1,8}(\/[A-Z0-9-]+)+\s*:?\s*/, '');
  // 'advance' counts as a stock phrase only when it stands alone, so 'advance for May' is kept,
  // whereas anything that begins with 'opening balance' is dropped.
  return /^(advance$|cancelled$|repair bill$|opening balance)/i.test(rest) ? '' : rest;
}

/**
 * Only an expense that reverses nothing gets the expense wording. Its reversal carries a cancel
 * word in front, which plainNote removes.
 */
export function dayBookNarration(entry: Pick<DayBookRow, 'note' | 'category' | 'reversalOf' | 'partyName'>): string {
  const note = entry.note?.trim() ?? '';
  return joinParts(
    entry.partyName,
    entry.category === 'EXPENSE' && !entry.reversalOf ? expenseNote(note) : plainNote(note),
  );
}

/** The page that tells more, if the reader may open it. */
export function daybookRowLink({ refType, refId, customerId }: DayBookRow, can: StaffRights['can']): string | null {
  // Without a reference there is no link, even for a row that names a customer.
  if (!refId) return null;
  if (refType === 'invoice') return path`/invoices/${refId}`;
  if (refType === 'repair') return can('repair') ? path`/repair/${refId}` : null;
  if (refType === 'purchase') return can('purchases') ? path`/purchases/${refId}` : null;
  // Receipts and payments lead to the customer's ledger, so they need a customer id. Any other
  // type ends here with no link.
  return customerId && (refType === 'receipt' || refType === 'payment')
    ? path`/customers/${customerId}?tab=ledger`
    : null;
}

/**
 * The net is money in less money out and can be negative: 500 in and 700 out give -200. It is
 * added only on request.
 */
export function flowText(entries: readonly DayBookRow[], { withNet = false } = {}): string {
  const flow = flowOf(entries);
  return joinParts(
    `${t('money.daybook.in')}: ${formatRupees(flow.in)}`,
    `${t('money.daybook.out')}: ${formatRupees(flow.out)}`,
    withNet && `${t('money.reco.net')}: ${formatRupees(flow.in - flow.out)}`,
  );
}
