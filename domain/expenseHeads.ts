/** "Tea & snacks" is TEA_SNACKS. A head in another script has no key. */
export function expenseHeadKey(head: string): string {
  return head
    .toUpperCase()
    .replace(/[^A-Z0-9]+/g, '_')
    .replace(/^_|_$/g, '');
}

/** "Other" says nothing by itself, so such an expense needs a note. */
export const isOtherExpenseHead = (head: string) => expenseHeadKey(head) === 'OTHER';

/** The heads without blanks and repeats; the first spelling of each stays. */
export function distinctExpenseHeads(heads: readonly string[]): string[] {
  // The key drops every letter that is not Latin, and would take "किराया 2" and "बिजली 2" for one head.
  const identity = (head: string) => (!/(?![a-z])\p{L}/iu.test(head) && expenseHeadKey(head)) || head.toLowerCase();
  const taken = new Map<string, string>();
  for (const head of heads.map((text) => text.trim())) {
    if (head && !taken.has(identity(head))) taken.set(identity(head), head);
  }
  return [...taken.values()];
}
