import { expect, it } from 'vitest';
import { distinctExpenseHeads, expenseHeadKey } from './expenseHeads.ts';

it('has a key for the heads that are written in Latin letters alone', () => {
  const heads = ['Tea & snacks', 'Salary', 'Salary रमेश', 'Salary সুনীতা', 'ശമ്പളം'];
  expect(heads.map(expenseHeadKey)).toEqual(['TEA_SNACKS', 'SALARY', '', '', '']);
  const typed = [...heads, 'tea snacks', 'किराया 2', 'बिजली 2', 'चम\u095cा', 'चम\u0921\u093cा'];
  expect(distinctExpenseHeads(typed)).toEqual([...heads, 'किराया 2', 'बिजली 2', 'चम\u095cा']);
});
