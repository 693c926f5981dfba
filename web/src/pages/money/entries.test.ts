/*
 * Pins down the text that a day-book row shows for its note, and how expense heads are merged into
 * a list without repeats.
 */
import { distinctExpenseHeads } from '@mirvo/domain/expenseHeads.ts';
import { expect, it } from 'vitest';
import { dayBookNarration } from './entries.ts';

// The second and third cases differ by reversalOf: a reversing expense loses its cancel word but
// keeps 'salary' as typed.
it.each([
  ['EXPENSE', null, 'salary:  Ramu, May', 'Salary / wages: Ramu, May'],
  ['EXPENSE', null, 'किराया', 'किराया'],
  ['EXPENSE', 'e1', 'Cancelled: salary: Ramu', 'salary: Ramu'],
  ['RECEIPT', 'e1', 'Canceled: RC/26-27/0004: advance', ''],
  ['OPENING', null, 'Opening balance of the bank', ''],
] as const)('narrates a %s row that reverses %s with the note "%s"', (category, reversalOf, note, text) => {
  expect(dayBookNarration({ category, reversalOf, note, partyName: null })).toBe(text);
});

// The first spelling wins and blanks are dropped, while heads that share only a digit stay apart.
it('offers each expense head once, in any script', () => {
  const heads = ['Tea & snacks', 'tea snacks', ' ', 'किराया', 'बिजली', ' किराया ', 'दुकान 2', 'गोदाम 2'];
  expect(distinctExpenseHeads(heads)).toEqual(['Tea & snacks', 'किराया', 'बिजली', 'दुकान 2', 'गोदाम 2']);
});
