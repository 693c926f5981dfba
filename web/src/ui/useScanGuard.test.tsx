/*
 * Plays keys with made-up times into a rendered payment dialog, to check that a scan neither
 * alters an amount nor submits the form, while a person's typing goes through. What the field
 * shows at the end is the verdict, along with the count of submits where Enter was typed.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { AppDialog } from './AppDialog.tsx';
import { RupeeField } from './RupeeField.tsx';
import { TextInput } from './TextInput.tsx';

afterEach(cleanup);

function Payment({ onSubmit }: { onSubmit: () => void }) {
  const [amount, setAmount] = useState<number | null>(99900);
  const [reference, setReference] = useState('');
  return (
    <AppDialog title="Payment" onClose={vi.fn()} onSubmit={onSubmit}>
      <RupeeField label="Cash" value={amount} onChange={setAmount} />
      <TextInput label="Reference" value={reference} onChange={setReference} />
    </AppDialog>
  );
}

/** Types into a field as a browser does, which types and submits only what no listener has prevented. */
function type(field: HTMLInputElement, keys: string, gap: number, pressed: KeyboardEventInit = {}): void {
  let timeStamp = 1000;
  for (const typed of keys) {
    const key = typed === '\n' ? 'Enter' : typed;
    // Unless it is `cancelable`, a refused key would still make `fireEvent` return true and be
    // typed.
    const event = new KeyboardEvent('keydown', { key, ...pressed, bubbles: true, cancelable: true });
    // The guard judges pace by this read-only property, so the event gets its own and no test
    // waits.
    Object.defineProperty(event, 'timeStamp', { value: (timeStamp += gap) });
    if (!fireEvent(field, event)) continue;
    if (key !== 'Enter') fireEvent.change(field, { target: { value: field.value + key } });
    else if (field.form) fireEvent.submit(field.form);
  }
}

// Three signs make a scan. At 5 ms, the 2, the 1 and Enter give one each, so 999 is put back; B
// and T give two each at any pace up to the pause; gaps of 55 ms give none.
it.each([
  ['a short code', 'Cash', '821', 5, '999', 0],
  ['letters and digits of a slow gun', 'Cash', 'BT821390', 150, '999', 0],
  ['a scanned reference', 'Reference', 'TX8213', 5, 'TX8213', 0],
  ["a person's quick typing", 'Cash', '0000', 55, '9990000', 1],
])('%s, typed as %s', (_, label, code, gap, shown, submits) => {
  const onSubmit = vi.fn();
  render(<Payment onSubmit={onSubmit} />);
  const field = screen.getByLabelText<HTMLInputElement>(label);
  type(field, `${code}\n`, gap);
  expect([field.value, onSubmit.mock.calls.length]).toEqual([shown, submits]);
});

it.each([
  ['a key that is held down', '0000', 30, { repeat: true }, '9990000'],
  ['Ctrl+A before quick typing', 'a', 5, { ctrlKey: true }, '99950'],
])('takes %s for a person', (_, keys, gap, pressed, shown) => {
  render(<Payment onSubmit={vi.fn()} />);
  const field = screen.getByLabelText<HTMLInputElement>('Cash');
  type(field, keys, gap, pressed);
  // The clock restarts, so 5 comes 15 ms after Ctrl+A. Had that letter counted for two signs, this
  // would be the third.
  if (keys === 'a') type(field, '50', 20);
  expect(field.value).toBe(shown);
});
