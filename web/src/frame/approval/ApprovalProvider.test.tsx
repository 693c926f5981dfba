/*
 * Drives ApprovalProvider through the handler it registers with the HTTP module, as a refused
 * request would, and checks what the waiting promise resolves to. The HTTP functions are mocks
 * whose answers each test sets, and the poll's interval is faked so that its turns can be skipped
 * through. The cases are a request that is replaced or abandoned, a poll that fails once, and a
 * PIN typed for a request already decided elsewhere.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { apiGet, apiPost, setApprovalHandler } from '#platform/http.ts';
import { endVisit } from '#platform/pageVisit.ts';
import { sessionStore } from '#platform/session.ts';
import { signInAs } from '#platform/testSession.ts';
import { ApprovalProvider } from './ApprovalProvider.tsx';

// Without a socket, as when it is down: only the poll can find a decision.
vi.mock(import('#platform/socket.ts'));
vi.mock(import('#platform/http.ts'));

/**
 * Calls the handler registered last, so the provider must be mounted: on unmounting it registers
 * null, and this then returns undefined.
 */
function need(kind: string, details: Record<string, unknown> = {}) {
  const handler = vi.mocked(setApprovalHandler).mock.lastCall?.[0];
  let answer: Promise<string | null> | undefined;
  // The void keeps act from waiting for the promise, which stays open until the dialog is
  // answered.
  act(() => void (answer = handler?.(kind, details)));
  return answer;
}

/**
 * The dialog is imported on demand, so its first appearance gets a generous limit.
 */
const shown = (text: string) => screen.findByText(text, undefined, { timeout: 20_000 });

beforeEach(() => {
  // Fakes the interval alone, which the poll uses. Timeouts stay real, so the limit above still
  // runs out.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  vi.mocked(apiGet).mockResolvedValue([]);
  vi.mocked(apiPost).mockResolvedValue({ id: 'a1' });
  signInAs('asha');
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ApprovalProvider>{null}</ApprovalProvider>
    </QueryClientProvider>,
  );
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test.each([
  ['a sign-out', () => sessionStore.getState().logout()],
  ['the lock', () => sessionStore.getState().lock()],
  ['a step back', endVisit],
])('no caller waits behind a second approval, nor after %s', async (_, leave) => {
  // Amounts are in hundredths of a rupee: 5000 is shown as ₹50.00 and 5840000 as ₹58,400.00.
  const first = need('DISCOUNT', {
    discount: 5000,
    also: [{ kind: 'CREDIT_LIMIT', amount: 5840000, customer: 'Ravi' }],
  });
  await shown('Discount above limit · ₹50.00');
  await shown('Credit over limit / party overdue · ₹58,400.00 · Ravi');
  // Opening this one must answer the first with null. Its -2 pairs are shown without the sign.
  const second = need('STOCK_ADJUST', { amount: 250, pairs: -2, articleNo: 'A12', number: 7 });
  expect(await first).toBeNull();
  await shown('Stock correction · ₹2.50 · 2 pairs · A12 · 7');

  act(leave);
  expect(await second).toBeNull();
  expect(screen.queryByRole('dialog')).toBeNull();
});

test.each([
  ['APPROVED', 'a1'],
  ['EXPIRED', null],
])('the poll outlasts a failure and finds the request %s', async (status, approvalId) => {
  const answer = need('SOMETHING_NEW');
  fireEvent.click(await shown("Ask on owner's phone"));
  fireEvent.click(await shown('Send request'));
  await shown('Waiting for the owner…');

  // Polls come every 5 seconds, so 10 seconds hold two: the first fails and is ignored, and the
  // second brings the status.
  vi.mocked(apiGet).mockRejectedValueOnce(new Error('down')).mockResolvedValue({ status });
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  if (!approvalId) {
    await shown('This approval request has expired. Please ask again.');
    // Starts the count again, so that the single call below proves that the expired request isn't
    // used a second time.
    vi.mocked(apiPost).mockClear();
    fireEvent.click(screen.getByText('Send request'));
    await shown('Waiting for the owner…');
    expect(apiPost).toHaveBeenCalledOnce();
    fireEvent.click(screen.getByText('Cancel'));
  }
  expect(await answer).toBe(approvalId);
});

test.each([
  ['APPROVED', 1],
  ['REJECTED', 2],
])('a PIN typed for a request that was %s from afar takes %i entries', async (status, entries) => {
  vi.mocked(apiGet).mockImplementation((path) =>
    Promise.resolve(
      path.endsWith('/approvers') ? [{ id: 'o', name: 'Meera', role: 'OWNER', pinLength: 4 }] : { status },
    ),
  );
  // New requests are numbered a1, a2 and so on. A PIN for a1 is refused as already decided, and
  // one for a later request is accepted.
  let requests = 0;
  vi.mocked(apiPost).mockImplementation((path) => {
    if (path === '/approvals') return Promise.resolve({ id: `a${++requests}` });
    return path.includes('a1') ? Promise.reject(new ApiError('APPROVAL_NOT_PENDING', 409)) : Promise.resolve({});
  });
  const answer = need('DISCOUNT');
  fireEvent.click(await shown('Meera'));
  // For APPROVED one entry is enough, as the status looked up is a yes and the answer is a1. For
  // REJECTED the first entry only shows the error and drops a1, and the second creates a2.
  for (let entry = 1; entry <= entries; entry++) {
    // The pad listens on the window and submits by itself at the fourth digit, which is the
    // approver's pinLength.
    for (const key of '2580') fireEvent.keyDown(window, { key });
    if (entry < entries) await shown('This request was already decided.');
  }
  expect(await answer).toBe(`a${entries}`);
});
