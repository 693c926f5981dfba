import { describe, expect, it } from 'vitest';
import { type GridShape, gridTotals, nextCell, parseCellPairs, pastedCells, writeCells } from './gridValue.ts';

const shape: GridShape = {
  rows: [
    { key: 'Black', label: 'Black' },
    { key: 'Tan', label: 'Tan' },
  ],
  sizes: ['6', '7', '8', '9'],
  blocked: { Black: ['7', '8'], Tan: ['9'] },
  max: { Tan: { '6': 3, '7': -1 } },
};

it.each([
  ['123456', 12345],
  ['1a2', 12],
  ['', 0],
])('reads a cell typed as "%s" as %i', (text, pairs) => {
  expect(parseCellPairs(text)).toBe(pairs);
});

describe('pasting', () => {
  it.each([
    ['skips blocked cells and keeps the rest', '1\t2\t3\t4', 0, 0, { Black: { '6': 1, '9': 4 }, Tan: { '8': 5 } }],
    ['takes an empty cell for a cell', 'Tan\t3\t\t5\t2\n\t\t\t', 1, 0, { Tan: { '6': 3, '7': 0, '8': 5 } }],
    ['reads cells as their format shows them', 'Tan\t-\t5\t1,200.00', 1, 0, { Tan: { '6': 0, '7': 0, '8': 1200 } }],
    ['reads one cell as its format shows it', '1,200', 1, 2, { Tan: { '8': 1200 } }],
    ['takes an empty cell of a column for one, too', '\r\n7\r\n', 0, 0, { Black: { '6': 0 }, Tan: { '6': 3, '8': 5 } }],
    ['holds cells to their caps', '9;9,999999', 1, 0, { Tan: { '6': 3, '7': 0, '8': 99_999 } }],
    ['drops words and blank lines', 'Black 7\r\n\r\nTan 2', 0, 0, { Black: { '6': 7 }, Tan: { '6': 2, '8': 5 } }],
    ['cuts the block at the edges', '1 2\n3 4\n5 6', 0, 3, { Black: { '9': 1 }, Tan: { '8': 5 } }],
  ])('%s', (_, text, row, column, expected) => {
    const before = { Tan: { '8': 5 } };
    expect(writeCells(shape, before, pastedCells(text, { row, column }))).toEqual(expected);
    expect(before).toEqual({ Tan: { '8': 5 } });
  });

  it('finds no figures in words', () => {
    expect(pastedCells('12a x', { row: 0, column: 0 })).toEqual([]);
  });
});

it.each([
  ['right, over blocked sizes', [0, 0], { down: 0, across: 1 }, [0, 3]],
  ['right, at the last size', [0, 3], { down: 0, across: 1 }, null],
  ['down, onto a blocked size', [0, 3], { down: 1, across: 0 }, null],
  ['on, into the next row', [0, 3], { down: 0, across: 1, wraps: true }, [1, 0]],
  ['on, from the last open cell', [1, 2], { down: 0, across: 1, wraps: true }, null],
  ['back, into the row above', [1, 0], { down: 0, across: -1, wraps: true }, [0, 3]],
] as const)('moves %s', (_, [row, column], move, expected) => {
  expect(nextCell(shape, { row, column }, move)).toEqual(expected && { row: expected[0], column: expected[1] });
});

it('leaves blocked and unlisted cells out of the totals', () => {
  const value = { Black: { '6': 1, '7': 50, '12': 50 }, Tan: { '6': 2, '8': 4 }, Red: { '6': 50 } };
  expect(gridTotals(shape, value)).toEqual({ byRow: [1, 6], bySize: [3, 0, 4, 0], all: 7 });
});
