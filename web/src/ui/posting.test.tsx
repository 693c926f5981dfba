import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { t } from '#platform/messages.ts';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import { useToastStore } from './toast.ts';
import { usePosting } from './usePosting.ts';

const client = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
const toast = () => useToastStore.getState().toast?.message;

afterEach(() => {
  cleanup();
  useToastStore.setState({ toast: null });
});

it('posts once for a double press, and keeps the id until a posting has gone through', async () => {
  client.setQueryData(['repair', 'jobs'], []);
  const post = vi.fn<(input: void, id: string) => Promise<void>>().mockRejectedValueOnce(new ApiError('TIMEOUT', 0));
  const { result } = renderHook(() => usePosting(post, { success: 'Saved', refresh: [['repair']] }), { wrapper });

  expect(await act(() => result.current.run())).toBe(false);
  expect(toast()).toBe(t('errors.TIMEOUT'));
  expect(client.getQueryState(['repair', 'jobs'])?.isInvalidated).toBe(false);

  expect(await act(() => Promise.all([result.current.run(), result.current.run()]))).toEqual([true, false]);
  expect(toast()).toBe('Saved');
  expect(client.getQueryState(['repair', 'jobs'])?.isInvalidated).toBe(true);

  await act(() => result.current.run());
  const [first, retry, next] = post.mock.calls.map(([, id]) => id);
  expect(retry).toBe(first);
  expect(next).not.toBe(first);
});

it('ends quietly when an approval is refused', async () => {
  const post = () => Promise.reject(new ApiError('APPROVAL_CANCELLED', 403));
  const { result } = renderHook(() => usePosting(post, { success: 'Saved' }), { wrapper });
  expect(await act(() => result.current.run())).toBe(false);
  expect([toast(), result.current.error]).toEqual([undefined, null]);
});

it('asks for a reason, keeps it through a failure, and leaves the form behind it alone', async () => {
  const onConfirm = vi.fn().mockRejectedValueOnce(new ApiError('FORBIDDEN', 403));
  const onClose = vi.fn();
  const submitPage = vi.fn();
  render(
    <form onSubmit={submitPage}>
      <ConfirmDialog title="Cancel the bill?" requireReason onConfirm={onConfirm} onClose={onClose} />
    </form>,
    { wrapper },
  );
  const confirm = screen.getByRole<HTMLButtonElement>('button', { name: 'Confirm' });
  fireEvent.change(screen.getByLabelText('Reason'), { target: { value: '  ' } });
  expect(confirm.disabled).toBe(true);

  fireEvent.change(screen.getByLabelText('Reason'), { target: { value: ' Wrong size ' } });
  fireEvent.click(confirm);
  expect((await screen.findByRole('alert')).textContent).toBe(t('errors.FORBIDDEN'));
  expect(onClose).not.toHaveBeenCalled();

  fireEvent.click(confirm);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onConfirm.mock.calls).toEqual([['Wrong size'], ['Wrong size']]);
  expect(submitPage).not.toHaveBeenCalled();
});
