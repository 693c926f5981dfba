/*
 * Pins two rules of the import mapping helpers: a column index feeds one field at a time, and
 * column indexes and field keys turn into fixed labels.
 */
import { columnLetters } from '@mirvo/domain/imports.ts';
import { expect, it } from 'vitest';
import { importFieldLabel, withColumn } from './mapping.ts';

it('gives a column to one field only', () => {
  const fields = ['name', 'brand', 'mrp'].map((key) => ({ key, required: false }));
  const mapping = { name: 0, brand: 2, 'size:8': 3 };
  // Column 2 moves from `brand` to `mrp`, so `brand` drops to -1, while `size:8` survives although
  // `fields` does not list it.
  expect(withColumn(fields, mapping, 'mrp', 2)).toEqual({ name: 0, brand: -1, mrp: 2, 'size:8': 3 });
  expect(withColumn(fields, mapping, 'name', -1)).toEqual({ name: -1, brand: 2, mrp: -1, 'size:8': 3 });
});

it('names columns as a spreadsheet does, and fields for a person', () => {
  expect([0, 25, 26, 701, 702].map(columnLetters)).toEqual(['A', 'Z', 'AA', 'ZZ', 'AAA']);
  expect(['', 'size:8', 'qty', 'heel'].map(importFieldLabel)).toEqual([
    'Whole row',
    'Size 8',
    'Opening pairs',
    'Other column',
  ]);
});
