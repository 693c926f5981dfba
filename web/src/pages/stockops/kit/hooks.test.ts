/*
 * The promise is settled by hand, so the answer for 10 arrives only after the input has become 20.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { usePreview } from './hooks.ts';

test('a preview that comes after its inputs changed is never shown', async () => {
  const late = Promise.withResolvers<string>();
  const { result, rerender } = renderHook((percent: number) => usePreview(percent, () => late.promise), {
    initialProps: 10,
  });
  act(() => void result.current.run());
  // This render discards the question about 10, so the late answer finds no matching id and
  // changes nothing.
  rerender(20);
  await act(async () => late.resolve('10 % more'));
  expect(result.current).toMatchObject({ answer: undefined, busy: false });
});
