/*
 * Follows a save from the press to what the person is told: one posting for a double press, an id
 * that a retry repeats, and a message in the form or in a toast, depending on whether the form is
 * still there. The hooks share one query client, and a seeded query that becomes invalidated shows
 * that the page's data counts as stale. Tests of keys and clicks during a save start
 * `listenToHands` and stop it at their end.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { Activity, type FocusEvent, type ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { listenToHands } from '#hands/listen.ts';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { ApiError } from '#platform/apiError.ts';
import { t } from '#platform/messages.ts';
import { endVisit } from '#platform/pageVisit.ts';
import { useToastStore } from '#platform/toast.ts';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import { usePosting } from './usePosting.ts';

/**
 * Shared by all tests. Those that look at `isInvalidated` first call `setQueryData`, which also
 * clears that mark.
 */
const client = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
const toast = () => useToastStore.getState().toast?.message;

afterEach(() => {
  // Comes before the toast is cleared, since a form that unmounts may itself leave one behind.
  cleanup();
  useToastStore.setState({ toast: null });
});

it('posts once for a double press, and keeps the id until a posting has gone through', async () => {
  client.setQueryData(['repair', 'jobs'], []);
  // Only the first call fails. After that the mock answers undefined, which counts as success.
  const post = vi.fn<(input: void, id: string) => Promise<void>>().mockRejectedValueOnce(new ApiError('TIMEOUT', 0));
  const { result } = renderHook(() => usePosting(post, { success: 'Saved', refresh: [['repair']] }), { wrapper });

  expect(await act(() => result.current.run())).toBe(false);
  expect(toast()).toBe(t('errors.TIMEOUT'));
  expect(client.getQueryState(['repair', 'jobs'])?.isInvalidated).toBe(false);

  // The second run starts while the first is under way, and answers false without posting.
  expect(await act(() => Promise.all([result.current.run(), result.current.run()]))).toEqual([true, false]);
  expect(toast()).toBe('Saved');
  expect(client.getQueryState(['repair', 'jobs'])?.isInvalidated).toBe(true);

  await act(() => result.current.run());
  // Three calls for four runs. The retry repeats the id because the posting that timed out may
  // have arrived; once one has gone through, the next record needs an id of its own.
  const [first, retry, next] = post.mock.calls.map(([, id]) => id);
  expect(retry).toBe(first);
  expect(next).not.toBe(first);
});

/** A form whose save ends as `failure` says, and what the person has been told since. */
function failedForm(failure: ApiError, { inline = true } = {}) {
  // The promise stays open until `fail` rejects it, so a test can choose whether the form closes
  // before or after the failure.
  const { promise, reject } = Promise.withResolvers<never>();
  client.setQueryData(['khata'], []);
  const form = renderHook(() => usePosting(() => promise, { inline, refresh: [['khata']] }), { wrapper });
  const run = form.result.current.run();
  // Waits for the run as well, so that whatever it tells the person has been told when `fail`
  // ends.
  const fail = () => act(async () => (reject(failure), await run));
  return { ...form, fail, isStale: () => client.getQueryState(['khata'])?.isInvalidated };
}

const CLOSED = new ApiError('DAY_CLOSED', 409);
const LOST = new ApiError('NETWORK', 0);

// While the form is open, its own error is enough. When it closes, a refusal leaves nothing more
// to say, but a lost answer may hide a saved record: the person is told so, and the data is marked
// stale.
it.each([
  ['refused', CLOSED, undefined, false],
  ['of unknown outcome', LOST, t('errors.MAYBE_SAVED'), true],
])('a save %s says so in its form, and what is left to say when that closes', async (_, failure, said, stale) => {
  const form = failedForm(failure);
  await form.fail();
  expect([form.result.current.error, toast(), form.isStale()]).toEqual([failure, undefined, false]);
  form.unmount();
  expect([toast(), form.isStale()]).toEqual([said, stale]);
});

it.each([
  ['refused', CLOSED, t('errors.DAY_CLOSED')],
  ['of unknown outcome', LOST, t('errors.MAYBE_SAVED')],
])('a save %s after its form has gone is told in a toast', async (_, failure, said) => {
  const form = failedForm(failure);
  form.unmount();
  // Closing the form says nothing yet, because the outcome is not known.
  expect(toast()).toBeUndefined();
  await form.fail();
  expect(toast()).toBe(said);
});

// React runs the effect cleanups of a hidden `Activity` but keeps its state. The form would come
// back with its old entries, so `onSuccess` has to run all the same.
it('a save that ends behind another tab still empties its form', async () => {
  const { promise, resolve } = Promise.withResolvers<void>();
  const onSuccess = vi.fn();
  function Form() {
    const { run } = usePosting(() => promise, { onSuccess });
    return <button onClick={() => void run()}>Save</button>;
  }
  const draw = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Form />
    </Activity>
  );
  const { rerender } = render(draw('visible'), { wrapper });
  fireEvent.click(screen.getByText('Save'));
  rerender(draw('hidden'));
  await act(async () => resolve());
  expect(onSuccess).toHaveBeenCalledOnce();
});

it('a step that is refused after a lost answer shows the page as it stands, and why', async () => {
  client.setQueryData(['repair'], []);
  // The lost answer leaves open whether the step was done. A refusal of the next try may come from
  // just that, so only then is the page's data marked stale.
  const post = vi.fn<() => Promise<void>>().mockRejectedValueOnce(LOST).mockRejectedValueOnce(CLOSED);
  const { result } = renderHook(() => usePosting(post, { refresh: [['repair']] }), { wrapper });
  await act(() => result.current.run());
  expect(client.getQueryState(['repair'])?.isInvalidated).toBe(false);
  await act(() => result.current.run());
  expect([client.getQueryState(['repair'])?.isInvalidated, toast()]).toEqual([true, t('errors.DAY_CLOSED')]);
});

it('a save that meets an earlier attempt gets a new id, though not for the second half of a double click', async () => {
  vi.useFakeTimers();
  const clash = new ApiError('ID_CONFLICT', 409);
  const post = vi.fn<(input: void, id: string) => Promise<void>>().mockRejectedValueOnce(clash);
  const { result } = renderHook(() => usePosting(post, { inline: true }), { wrapper });
  const first = result.current.run();
  await act(() => vi.advanceTimersByTimeAsync(200));
  // Pressed 200 ms after the first, this run answers false without posting. The count of two calls
  // below confirms it: the clash, and the press after the longer wait.
  expect(await result.current.run()).toBe(false);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  await first;
  await act(() => result.current.run());
  const [met, next] = post.mock.calls.map(([, id]) => id);
  expect(post).toHaveBeenCalledTimes(2);
  expect(next).not.toBe(met);
  vi.useRealTimers();
});

it('a save that succeeds on a page that was left leaves the next page alone', async () => {
  const { promise, resolve } = Promise.withResolvers<void>();
  const onSuccess = vi.fn();
  const { result } = renderHook(() => usePosting(() => promise, { refresh: [], onSuccess }), { wrapper });
  const run = result.current.run();
  // The page is left before the answer comes. The toast still tells of the save, with the general
  // text as no `success` was given, but `onSuccess` is held back, since it would act on the next
  // page.
  endVisit();
  await act(async () => (resolve(), await run));
  expect([toast(), onSuccess.mock.calls]).toEqual([t('common.saved'), []]);
});

it('a form that its save ends takes nothing meanwhile, but may be left, and the dialog over it is open', async () => {
  const stopTyping = listenToHands();
  const { promise, resolve } = Promise.withResolvers<void>();
  const { result } = renderHook(() => usePosting(() => promise, { endsForm: true }), { wrapper });
  render(
    <main>
      <input aria-label="Note" />
      <a aria-label="Bills" href="#bills" />
    </main>,
  );
  /** Typing, Enter, and a click on a chip or a list. */
  const takes = (label: string) => {
    // `dispatchEvent` answers false only for a cancelable event whose default was prevented, so
    // without `cancelable` nothing would seem to be stopped.
    const init = { bubbles: true, cancelable: true };
    const events = [
      new InputEvent('beforeinput', init),
      new KeyboardEvent('keydown', { ...init, key: 'Enter' }),
      new MouseEvent('mousedown', init),
      new MouseEvent('click', init),
    ];
    const taken = new Set(events.map((event) => screen.getByLabelText(label).dispatchEvent(event)));
    // True only if all four events went through; a single one stopped makes it false.
    return taken.size === 1 && taken.has(true);
  };
  let saved: Promise<boolean> | undefined;
  act(() => void (saved = result.current.run()));
  // Stands for a dialog over the form. Its class is the one by which layers in front of the page
  // are found, and what is typed there must not be held up by the save behind it.
  const approval = render(
    <div className="MuiModal-root">
      <input aria-label="Reason" />
    </div>,
  );
  expect(takes('Reason')).toBe(true);
  approval.unmount();
  expect([takes('Note'), takes('Bills')]).toEqual([false, true]);
  resolve();
  await act(() => saved);
  // Waits, as the form need not be free again at the very moment the save ends.
  await waitFor(() => expect(takes('Note')).toBe(true));
  stopTyping();
});

it('hears Enter at once on the button to which a Tab that was kept has led', async () => {
  const onPress = vi.fn();
  // Sends Enter in a microtask, right after the focus arrives and before any timer could run. A
  // keydown made by a script does not click a button by itself, so the press that is counted comes
  // from the listening code.
  const enter = ({ target }: FocusEvent) => queueMicrotask(() => fireEvent.keyDown(target, { key: 'Enter' }));
  function Form({ busy }: { busy: boolean }) {
    useTypeAhead(busy && 'answer');
    return (
      <>
        <input />
        <button onFocus={enter} onClick={onPress} />
      </>
    );
  }
  const stopTyping = listenToHands();
  const { rerender } = render(<Form busy />);
  const field = screen.getByRole('textbox');
  field.focus();
  // Pressed while the form is busy, the Tab is kept. It moves the focus only after the form is
  // drawn again without `busy`.
  fireEvent.keyDown(field, { key: 'Tab' });
  rerender(<Form busy={false} />);
  await waitFor(() => expect(onPress).toHaveBeenCalledTimes(1));
  stopTyping();
});

it('ends quietly when an approval is refused', async () => {
  const post = () => Promise.reject(new ApiError('APPROVAL_CANCELLED', 403));
  const { result } = renderHook(() => usePosting(post, { success: 'Saved' }), { wrapper });
  expect(await act(() => result.current.run())).toBe(false);
  // Neither a toast nor an error in the form, though `run` still answers false.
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
  // Blanks alone are no reason, so the button stays disabled.
  fireEvent.change(screen.getByLabelText('Reason'), { target: { value: '  ' } });
  expect(confirm.disabled).toBe(true);

  fireEvent.change(screen.getByLabelText('Reason'), { target: { value: ' Wrong size ' } });
  fireEvent.click(confirm);
  expect((await screen.findByRole('alert')).textContent).toBe(t('errors.FORBIDDEN'));
  expect(onClose).not.toHaveBeenCalled();

  // Confirms again without typing anew. Both calls must carry the reason, with the blanks around
  // it trimmed.
  fireEvent.click(confirm);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onConfirm.mock.calls.map(([reason]) => reason)).toEqual(['Wrong size', 'Wrong size']);
  // React events bubble through the component tree, even out of a portal, so a submit within the
  // dialog could otherwise reach the form around it.
  expect(submitPage).not.toHaveBeenCalled();
});
