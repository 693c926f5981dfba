import { keepPreviousData, QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Loaded } from './Loaded.tsx';

afterEach(cleanup);

test("another period's rows stand as outdated until the answer comes; the same one read again does not", async () => {
  const client = new QueryClient();
  const answers: ((total: string) => void)[] = [];
  function Bills({ day }: { day: string }) {
    const list = useQuery({
      queryKey: [day],
      queryFn: () => new Promise<string>((resolve) => answers.push(resolve)),
      placeholderData: keepPreviousData,
    });
    return <Loaded query={list}>{(total) => <input aria-label="Total" readOnly value={total} />}</Loaded>;
  }
  const page = (day: string) => (
    <QueryClientProvider client={client}>
      <Bills day={day} />
    </QueryClientProvider>
  );
  const answer = (total: string) => answers.pop()?.(total);
  const shown = () => {
    const field = screen.queryByRole<HTMLInputElement>('textbox');
    return field && `${field.value}${field.closest('[aria-busy="true"]') ? ' outdated' : ''}`;
  };

  const { rerender } = render(page('month'));
  answer('900');
  await expect.poll(shown).toBe('900');
  screen.getByRole('textbox').focus();
  void client.invalidateQueries();
  await expect.poll(() => client.isFetching()).toBe(1);
  expect(shown()).toBe('900');
  answer('950');
  await expect.poll(shown).toBe('950');

  rerender(page('today'));
  expect(shown()).toBe('950 outdated');
  answer('50');
  await expect.poll(shown).toBe('50');
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});
