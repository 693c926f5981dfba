/*
 * Runs short ledgers through `accountItems` and compares what stays open with the expected sums.
 * Each case lists its lines in the order of booking, and `entryOf` fills them up to full entries.
 * The result maps item ids to open amounts: settled items are left out, debts are above 0 and
 * unspent money is below.
 */
import type { LedgerEntry } from '@mirvo/domain/api/journals.ts';
import { expect, test } from 'vitest';
import { accountItems } from './accountItems.ts';

type Line = [id: string, amount: number, fields?: Partial<LedgerEntry>];

const opening = (fields: Partial<LedgerEntry> = {}) => ({ type: 'OPENING', ...fields });
const undo = (reversalOf: string) => ({ reversalOf });

/**
 * `fields` comes last, so what a line gives wins over the defaults. A line without a due date
 * counts as due on the shared date, 2026-04-01, and so before the bills of 2026-05-02.
 */
function entryOf([id, amount, fields]: Line): LedgerEntry {
  const journal = {
    createdAt: '',
    refType: null,
    refId: id,
    refNo: null,
    note: null,
    noteCode: null,
    noteParams: null,
  };
  const line = { partyId: 'p', account: 'UDHAAR', type: 'OTHER', dueDate: null, reversalOf: null, date: '2026-04-01' };
  return { id, amount, staffId: '', staffName: '', ...journal, ...line, ...fields };
}

// In the first case, `soon` takes 100 of the 150 and `late` the other 50, which leaves 50 open.
test.each<[string, Line[], Record<string, number>]>([
  [
    'money goes to what is due first',
    [
      ['late', 100, { dueDate: '2026-05-02' }],
      ['soon', 100],
      ['paid', -150],
    ],
    { late: 50 },
  ],
  [
    'a later bill opens no paid one',
    [
      ['paid late', 100, { dueDate: '2026-05-02' }],
      ['cash', -100],
      ['soon', 70],
    ],
    { soon: 70 },
  ],
  [
    'money paid ahead goes to the next bill',
    [
      ['cash', -100],
      ['bill', 70],
    ],
    { cash: -30 },
  ],
  [
    'money that is taken back opens only what it had paid',
    [
      ['a', 100],
      ['bounced', -100],
      ['b', 100],
      ['cash', -100],
      ['undo', 100, undo('bounced')],
    ],
    { a: 100 },
  ],
  [
    'what had paid a cancelled bill pays the next one, and opens that when it is taken back',
    [
      ['a', 100],
      ['bounced', -100],
      ['b', 80],
      ['cancel', -100, undo('a')],
      ['undo', 100, undo('bounced')],
    ],
    { b: 80 },
  ],
  [
    'an opening balance that is corrected keeps its payments',
    [
      ['o', 100, opening()],
      ['cash', -90],
      ['b', 50],
      ['-o', -100, opening(undo('o'))],
      ['o2', 120, opening()],
    ],
    { o2: 30, b: 50 },
  ],
  [
    'an opening balance that turns out to be an advance pays the bill',
    [
      ['o', 100, opening()],
      ['b', 50],
      ['-o', -100, opening(undo('o'))],
      ['o2', -70, opening()],
    ],
    { o2: -20 },
  ],
  [
    'named money goes where it was meant',
    [
      ['a', 100],
      ['b', 100],
      ['for b', -60],
    ],
    { a: 100, b: 40 },
  ],
])('%s', (_rule, lines, open) => {
  // Without the 60 meant for b, a would take that money, since debts due on the same day are paid
  // in the order of booking.
  const items = accountItems(lines.map(entryOf), (payment, debt) => (payment.id === `for ${debt.id}` ? 60 : 0));
  // A corrected opening balance goes by its newest id: 120 less the 90 paid leaves `o2` at 30.
  expect(Object.fromEntries(items.filter((item) => item.open !== 0).map((item) => [item.entry.id, item.open]))).toEqual(
    open,
  );
});
