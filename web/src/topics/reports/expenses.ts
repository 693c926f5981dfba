import { expenseHeadKey } from '@mirvo/domain/expenseHeads.ts';
import { tOr } from '#platform/messages.ts';

export const expenseHeadLabel = (head: string) => tOr(`money.expCat.${expenseHeadKey(head)}`, head);

/** An expense's note is its head, and after a colon what it was for. */
export function expenseNote(note: string): string {
  const [, head, text] = /^([^:]{1,40})(?::\s*(.*))?$/s.exec(note) ?? [];
  return head ? [expenseHeadLabel(head), text].filter(Boolean).join(': ') : note;
}
