/*
 * Checks that `DataTable` stays quick with many rows without hiding any from the browser's search
 * or from print, and without redrawing rows that did not change. Both tests draw the same rows
 * through `show`, which puts a router around the table for its links.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { DataTable } from './DataTable.tsx';
import { useStable } from './useStable.ts';

/**
 * Two full parts of 200 and a rest of 50, so one press of the button does not yet show everything.
 */
const ROWS = Array.from({ length: 450 }, (_, n) => ({ id: `shoe ${n}` }));
afterEach(cleanup);

const drawn = () => document.querySelectorAll('tbody tr').length;

function show(table: ReactNode) {
  render(table, { wrapper: MemoryRouter });
}

test('a long table is drawn in parts, and whole before the browser searches or prints it', () => {
  const link = ({ id }: { id: string }) => `/${id}`;
  const table = () =>
    show(<DataTable rows={ROWS} rowLink={link} columns={[{ header: 'Shoe', cell: ({ id }) => id }]} />);
  table();
  expect(drawn()).toBe(200);
  fireEvent.click(screen.getByRole('button', { name: /200.*450/ }), { detail: 0 });
  expect(drawn()).toBe(400);
  // The focus moves to the first of the new rows, the 201st.
  expect(document.activeElement?.textContent).toBe('shoe 200');
  fireEvent.keyDown(window, { key: 'f', ctrlKey: true });
  expect(drawn()).toBe(450);
  expect(screen.queryByRole('button')).toBeNull();

  cleanup();
  table();
  act(() => void window.dispatchEvent(new Event('beforeprint')));
  expect(drawn()).toBe(450);
});

test('a tick draws its own row again and no other, and keeps the ticks before it', () => {
  const cell = vi.fn(({ id }: { id: string }, ticks: string[], toggle: (id: string) => void) => (
    <input type="checkbox" aria-label={id} checked={ticks.includes(id)} onChange={() => toggle(id)} />
  ));
  function Ticks() {
    const [ticks, setTicks] = useState<string[]>([]);
    // `toggle` keeps its identity but has to run the latest function. With the one from the first
    // drawing, ticking 9 would start from an empty list and lose 7.
    const toggle = useStable((id: string) => setTicks([...ticks, id]));
    return (
      <DataTable
        rows={ROWS}
        rowState={({ id }) => ticks.includes(id)}
        columns={[{ header: 'Shoe', cell: (row) => cell(row, ticks, toggle) }]}
      />
    );
  }
  show(<Ticks />);
  // Forgets the calls of the first drawing, so that the two ticks account for the two calls.
  cell.mockClear();
  for (const name of ['shoe 7', 'shoe 9']) fireEvent.click(screen.getByRole('checkbox', { name }));
  expect(cell).toHaveBeenCalledTimes(2);
  expect(screen.getAllByRole('checkbox', { checked: true })).toHaveLength(2);
});
