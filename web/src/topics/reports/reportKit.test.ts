/*
 * Checks the report helpers without drawing anything: cell texts, headings, links, sorting, the
 * printed table and date ranges. Plain rows and columns go through the real functions and the real
 * message catalogue, so the expected texts depend on the catalogue's wording too.
 */
import type { ReportColumn } from '@mirvo/domain/api/reports.ts';
import { sameRangeLastYear } from '@mirvo/domain/dates.ts';
import { compareSizesChildFirst, sizeEntries, type ColumnType } from '@mirvo/domain/reports.ts';
import { expect, it } from 'vitest';
import { setLanguage } from '#platform/messages.ts';
import { formatReportCell, reportRowLink } from './cells.ts';
import { reportColumnLabel } from './labels.ts';
import { reportPresetRange } from './periods.ts';
import { buildReportTable, nextSort, sortRows, type ReportSort } from './tables.ts';

/**
 * A heading that reads 'Own label' shows that the catalogue had no text and the fallback was used.
 */
const column = (key: string, type: ColumnType): ReportColumn => ({ key, type, label: 'Own label' });

// An empty money cell must give a dash and not a zero amount, while a real 0 or false is written
// out.
it.each<[ColumnType, unknown, string]>([
  ['money', -12345678, '-₹1,23,456.78'],
  ['int', 0, '0'],
  ['bp', 1250, '12.5%'],
  ['qty', 1500, '1.5'],
  ['bool', false, 'No'],
  ['money', '', '—'],
  ['enum', 'SIZE + COLOUR,DISPLAY_WORN', 'Size, Colour, Display worn'],
  ['sizes', { 6: 2, 7: 0, FREE: 1 }, '6:\u00a02  Free size:\u00a01'],
  ['sizes', { 7: 0 }, '—'],
])('writes a %s cell of %j as %s', (type, reason, text) => {
  // The key matters to the enum case alone, whose words are looked up under `reason`.
  expect(formatReportCell(column('reason', type), { reason })).toBe(text);
});

it("reads the shop's standard names, but not its own, in the reader's language", () => {
  setLanguage('hi');
  const read = (key: string, row: Record<string, unknown>) => formatReportCell(column(key, 'text'), row);
  // 'Buckle' is a name of the shop's own and comes back unchanged beside the translated 'Polish'.
  // In 'Rent: godown' only the head before the colon is translated.
  expect([
    read('category', { category: 'Sandals' }),
    read('category', { category: 'Tea & snacks' }),
    read('services', { services: ['Polish', 'Buckle'] }),
    read('note', { category: 'EXPENSE', note: 'Rent: godown' }),
    read('month', { month: '2026-12' }),
  ]).toEqual(['सैंडल', 'चाय-नाश्ता', 'पॉलिश, Buckle', 'किराया: godown', 'दिसंबर 2026']);
  // The language is shared by the tests in this module, and those below expect English.
  setLanguage('en');
});

// A heading made for one report goes before the grouping: under 'udhaar-ageing' the column `name`
// stays 'Customer' although `groupBy` is 'brand'.
it.each([
  ['s:FREE', {}, 'Free size'],
  ['pairs', { at: 'season-compare' }, 'Pairs (this period)'],
  ['name', { at: 'stock-value', groupBy: 'brand' }, 'Brand'],
  ['name', { at: 'udhaar-ageing', groupBy: 'brand' }, 'Customer'],
  ['unheardOf', {}, 'Own label'],
])('heads the column %s in %j with %s', (key, context, heading) => {
  expect(reportColumnLabel(column(key, 'text'), context)).toBe(heading);
});

it('links a cell only when its row names a record, and never out of that page', () => {
  const linked: ReportColumn = { ...column('number', 'text'), link: { to: 'invoice', id: 'id' } };
  // An empty id must give null, not a link to the bare '/invoices/'.
  expect([{ id: 'a/../b' }, { id: '' }].map((row) => reportRowLink(linked, row))).toEqual([
    '/invoices/a%2F..%2Fb',
    null,
  ]);
});

it("sorts in steps that end in the server's order", () => {
  const [name, pairs] = [column('name', 'text'), column('pairs', 'int')];
  // 'Size 11' has no pairs, which counts as 0 in the sort.
  const rows = [{ name: 'Size 10', pairs: 1 }, { name: 'Size 11' }, { name: 'Size 9', pairs: 2 }];
  let sort: ReportSort | null = null;
  // Three clicks on the name go up, down and back to the server's order. Figures need two: the
  // highest first gives 9 10 11, and the next click clears the sort.
  const orders = [name, name, name, pairs, pairs].map((clicked) => {
    sort = nextSort(sort, clicked);
    return sortRows(rows, [name, pairs], sort)
      .map((row) => String(row.name).slice(5))
      .join(' ');
  });
  expect(orders).toEqual(['9 10 11', '11 10 9', '10 11 9', '9 10 11', '10 11 9']);
});

it('prints without the empty figures, and without totals that only they have', () => {
  const table = {
    columns: [column('name', 'text'), column('pairs', 'int'), column('discount', 'money')],
    rows: [{ name: 'A', pairs: 2, discount: 0 }],
  };
  // The discount column holds nothing but a 0 and is dropped. The name column has no total and
  // comes first, so it takes the word 'Total'.
  expect(buildReportTable({ ...table, totals: { pairs: 2 } }, null)).toMatchObject({
    rows: [['A', '2']],
    totals: ['Total', '2'],
  });
  // Only the dropped column has a total here, so no totals row is left.
  expect(buildReportTable({ ...table, totals: { discount: 0 } }, null).totals).toBeNull();
});

it('counts periods across the ends of years and of February, and orders sizes', () => {
  expect(reportPresetRange('lastMonth', '2026-01-15')).toEqual({ from: '2025-12-01', to: '2025-12-31' });
  // 2023 has no 29 February, so the range ends on the 28th.
  expect(sameRangeLastYear({ from: '2024-02-01', to: '2024-02-29' })).toEqual({ from: '2023-02-01', to: '2023-02-28' });
  expect(['10C', '6', '10', 'FREE', '11C'].toSorted(compareSizesChildFirst)).toEqual(['10C', '11C', '6', '10', 'FREE']);
  // JavaScript lists the whole-number keys 7 and 8 before '7.5' however they are written, so the
  // expected order can come only from a sort.
  const sizes = { 7: 1, 8: 1, '7.5': 1, '13C': 1, L: 1, M: 1 };
  expect(sizeEntries(sizes).map(([size]) => size)).toEqual(['13C', '7', '7.5', '8', 'L', 'M']);
});
