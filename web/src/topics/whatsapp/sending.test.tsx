/*
 * Runs the WhatsApp sender hook against a mocked HTTP module, leaving the message texts, toasts
 * and request ids real. The tests cover what counts as sent, the dialog for a blocked window, and
 * which repeated sends share an id.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { apiPost } from '#platform/http.ts';
import { useToastStore } from '#platform/toast.ts';
import { useMakeWhatsAppSender } from './sending.tsx';

vi.mock('#platform/http.ts');
beforeEach(() => {
  vi.mocked(apiPost).mockReset();
  useToastStore.setState({ toast: null });
});

const REMINDER = { template: 'UDHAAR_DUE', params: {}, customerId: 'c1' } as const;

// A reason without a text of its own, and a share answer without a link, both fall back to the
// text for an invalid number.
test.each([
  [{ mode: 'API' }, true, 'Sent on WhatsApp'],
  [{ mode: 'SKIPPED', reason: 'OPTED_OUT' }, false, 'This customer has turned off WhatsApp messages'],
  [{ mode: 'SKIPPED', reason: 'NEW_REASON' }, false, 'Mobile number is not valid for WhatsApp'],
  [{ mode: 'SHARE', waLink: null }, false, 'Mobile number is not valid for WhatsApp'],
  [new ApiError('NETWORK', 0), false, 'Cannot reach the server. Check the internet / shop Wi-Fi.'],
])('the answer %o counts as sent: %s', async (answer, sent, toast) => {
  vi.mocked(apiPost).mockImplementation(() =>
    answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer),
  );
  const { result } = renderHook(useMakeWhatsAppSender);
  expect(await result.current.send(REMINDER)).toBe(sent);
  expect(useToastStore.getState().toast?.message).toBe(toast);
});

test('a link is marked as shared, and offered in a dialog when the window is blocked', async () => {
  const link = 'https://wa.me/919876543210?text=Hello';
  // The slash in the log id shows that the id is encoded in the path.
  vi.mocked(apiPost).mockResolvedValue({ mode: 'SHARE', waLink: link, text: 'Hello', logId: 'log/1' });
  vi.spyOn(window, 'open').mockReturnValue(null);
  const { result } = renderHook(useMakeWhatsAppSender);
  // Handing the link over counts as sent, even though the window did not open.
  expect(await act(() => result.current.send(REMINDER))).toBe(true);
  expect(apiPost).toHaveBeenLastCalledWith('/messaging/logs/log%2F1/shared');
  expect(result.current.dialog?.props).toMatchObject({ link, text: 'Hello' });
});

test('a message whose answer was lost is not sent twice, and one that was sent can be sent again', async () => {
  const { result } = renderHook(useMakeWhatsAppSender);
  // The first post times out and the later ones succeed.
  vi.mocked(apiPost).mockRejectedValueOnce(new ApiError('TIMEOUT', 0)).mockResolvedValue({ mode: 'API' });
  await result.current.send(REMINDER);
  await result.current.send(REMINDER);
  await result.current.send(REMINDER);
  const [lost, retry, again] = vi.mocked(apiPost).mock.calls.map(([, body]) => body);
  // The whole body is compared, id included: the retry repeats the lost request's id, while a send
  // after a success gets a new one.
  expect(retry).toEqual(lost);
  expect(again).not.toEqual(lost);
});
