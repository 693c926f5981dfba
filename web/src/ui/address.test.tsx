import { todayIst } from '@mirvo/domain/dates.ts';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter, useLocation } from 'react-router';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useAddressFilter } from './address.ts';

const DEFAULTS = { q: '', status: 'OPEN', from: '2026-04-01', due: false, page: 1 };

function open(address: string) {
  const { result } = renderHook(
    () => {
      const [filter, change] = useAddressFilter(DEFAULTS, { status: ['OPEN', 'DONE'] });
      return { filter, change, search: useLocation().search };
    },
    { wrapper: ({ children }) => <MemoryRouter initialEntries={[address]}>{children}</MemoryRouter> },
  );
  return result;
}

it.each([
  ['?q=boot&status=DONE&due=1&page=3', { q: 'boot', status: 'DONE', due: true, page: 3 }],
  ['?status=', { status: '' }],
  ['?status=NONSENSE&from=soon&page=-1', {}],
])('reads %s', (address, fields) => {
  expect(open(address).current.filter).toEqual({ ...DEFAULTS, ...fields });
});

it('keeps quick changes and foreign fields, drops defaults, and returns to the first page', () => {
  const list = open('?tab=bills&status=DONE&page=3');
  act(() => {
    list.current.change({ q: 'boot' });
    list.current.change({ status: 'OPEN' });
  });
  expect(list.current.search).toBe('?tab=bills&q=boot');
  act(() => list.current.change({ page: 2 }));
  expect(list.current.search).toBe('?tab=bills&q=boot&page=2');
});

it('follows the day by its default dates on a page that is open past midnight', () => {
  vi.useFakeTimers({ now: new Date('2026-12-27T23:59:30+05:30') });
  onTestFinished(() => void vi.useRealTimers());
  const wrapper = ({ children }: { children: ReactNode }) => <MemoryRouter>{children}</MemoryRouter>;
  const { result } = renderHook(() => useAddressFilter({ to: todayIst() })[0].to, { wrapper });
  act(() => void vi.advanceTimersByTime(60_000));
  expect(result.current).toBe('2026-12-28');
});
