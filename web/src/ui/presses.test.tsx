import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { listenToHands } from '#hands/listen.ts';
import { AppDialog } from './AppDialog.tsx';

afterEach(cleanup);

it.each([
  ['twice in a row opens the payment, and pays nothing', 150, 0],
  ['once more, after a look, pays', 600, 1],
])('Enter on Pay, pressed %s', (_, gap, paid) => {
  const onPay = vi.fn();
  function Bill() {
    const [open, setOpen] = useState(false);
    return (
      <>
        <button onClick={() => setOpen(true)}>Pay</button>
        {open && <AppDialog title="Payment" onSubmit={onPay} onClose={vi.fn()} />}
      </>
    );
  }
  function pressEnter(at: number) {
    const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    Object.defineProperties(event, { timeStamp: { value: at }, isTrusted: { value: true } });
    return fireEvent(document.activeElement ?? document.body, event);
  }
  const stopListening = listenToHands();
  render(<Bill />);
  screen.getByText('Pay').focus();
  if (pressEnter(gap * 1000)) fireEvent.click(screen.getByText('Pay'));
  const form = screen.getByRole('dialog').querySelector('form');
  if (pressEnter(gap * 1000 + gap) && form) fireEvent.submit(form);
  stopListening();
  expect(onPay).toHaveBeenCalledTimes(paid);
});
