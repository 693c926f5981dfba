import { comparable, toLatinDigits } from './text.ts';

/** "Tea & snacks" is TEA_SNACKS. A head with letters of another script has no key: "Salary रमेश" is not "Salary". */
export function expenseHeadKey(head: string): string {
  if (/(?![a-z])\p{L}/iu.test(head)) return '';
  return toLatinDigits(head)
    .toUpperCase()
    .replace(/[^A-Z0-9]+/g, '_')
    .replace(/^_|_$/g, '');
}

/** "Other" says nothing by itself, so such an expense needs a note. */
export const isOtherExpenseHead = (head: string) => expenseHeadKey(head) === 'OTHER';

/** The heads without blanks and repeats; the first spelling of each stays. */
export function distinctExpenseHeads(heads: readonly string[]): string[] {
  const identity = (head: string) => expenseHeadKey(head) || comparable(head);
  const taken = new Map<string, string>();
  for (const head of heads.map((text) => text.trim())) {
    if (head && !taken.has(identity(head))) taken.set(identity(head), head);
  }
  return [...taken.values()];
}
