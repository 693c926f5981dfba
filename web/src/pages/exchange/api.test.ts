import { QueryClient } from '@tanstack/react-query';
import { expect, test, vi } from 'vitest';
import { creditNoteListQuery } from './api.ts';

vi.mock('#platform/http.ts', () => {
  const notes = Array.from({ length: 401 }, (_, index) => ({ id: `note${index}`, balanceAmount: index % 200 ? 0 : 1 }));
  return {
    apiGet: async (_path: string, { page, pageSize }: { page: number; pageSize: number }) => ({
      rows: notes.slice((page - 1) * pageSize, page * pageSize),
      total: notes.length,
    }),
  };
});

test('notes with a balance are found on every page of the range', async () => {
  const query = creditNoteListQuery({ from: '2026-04-01', to: '2026-04-30', q: '', show: 'UNUSED', page: 1 });
  const { rows } = await new QueryClient().fetchQuery(query);
  expect(rows.map((note) => note.id)).toEqual(['note0', 'note200', 'note400']);
});
