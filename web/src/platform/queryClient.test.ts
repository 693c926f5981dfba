import { QueryObserver } from '@tanstack/react-query';
import { expect, it, onTestFinished } from 'vitest';
import { queryClient } from './queryClient.ts';

it('asks again when something changes while a screen is still loading', async () => {
  let onServer = 'before';
  const screen = new QueryObserver(queryClient, { queryKey: ['slow'], queryFn: () => Promise.resolve(onServer) });
  onTestFinished(screen.subscribe(() => undefined));

  onServer = 'after';
  await queryClient.invalidateQueries({ queryKey: ['slow'] });
  expect(screen.getCurrentResult().data).toBe('after');
});
