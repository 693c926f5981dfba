import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useRef, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useTakeScans } from '#hands/codeTakers.ts';
import { guardCursor } from '#hands/cursor.ts';
import { listenToHands } from '#hands/listen.ts';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { useToastStore } from '#platform/toast.ts';
import { AppDialog } from './AppDialog.tsx';
import { toOptions } from './options.ts';
import { OptionSelect } from './OptionSelect.tsx';
import { PinPad } from './PinPad.tsx';
import { RupeeField } from './RupeeField.tsx';
import { TextInput } from './TextInput.tsx';

let now = 0;
let stop: () => void;
beforeEach(() => {
  stop = listenToHands();
  useToastStore.setState({ open: false });
});
afterEach(async () => {
  stop();
  cleanup();
  if (vi.isFakeTimers()) await vi.runAllTimersAsync();
  vi.useRealTimers();
});

/**
 * Types as a browser does, which types and submits only what no listener has prevented. A number is a longer pause, and
 * quick fingers let go of a key only after the next.
 */
function type(steps: (string | number)[], gap = 5, overlapping = false): void {
  now = Math.ceil(Math.max(now, performance.now())) + 2000;
  let down = '';
  for (const step of steps.flatMap<string | number>((each) =>
    typeof each === 'string' ? (each.match(/Shift|F2|[^]/g) ?? []) : each,
  )) {
    if (typeof step === 'number') {
      now += step - gap;
      continue;
    }
    const key = { '\n': 'Enter', '\t': 'Tab' }[step] ?? step;
    const target = document.activeElement ?? document.body;
    const event = new KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true });
    Object.defineProperty(event, 'timeStamp', { value: (now += gap) });
    const isTyped = fireEvent(target, event);
    fireEvent.keyUp(target, { code: overlapping ? down : key });
    down = key;
    if (!isTyped) continue;
    if (target instanceof HTMLInputElement) {
      if (key.length === 1) fireEvent.change(target, { target: { value: target.value + key } });
      else if (key === 'Enter' && target.form) fireEvent.submit(target.form);
    } else if (target instanceof HTMLButtonElement && key === 'Enter') target.click();
  }
}

const told = () => useToastStore.getState().open;

function Page({ onCode }: { onCode: (code: string) => unknown }) {
  const place = useRef<HTMLButtonElement>(null);
  useTakeScans(place, onCode);
  return <button ref={place}>Scan</button>;
}

it.each([
  ['a burst ended by Enter', ['aShiftB12\n'], ['aB12']],
  ['no line keys that were pressed before F2', ['--F2', 60, '1234\n'], ['1234']],
  ['two bursts back to back', ['1234\t5678\t'], ['1234', '5678']],
  ['gaps at their limits', [' 1', 50, '23', 99, '\n'], ['123']],
  ['the whole code of a wireless gun', ['12', 79, '34', 63, '5', 80, '6', 31, '78', 70, '\n'], ['12345678']],
  ['the whole code when the machine hangs within it', ['1234', 900, '56', 400, '78\n'], ['12345678']],
  ['all of an EAN, though what follows the pause looks whole', ['40063', 900, '81333931\n'], ['4006381333931']],
  [
    'no digit that was typed just before a code, though the machine hangs within it',
    ['3', 190, '2000', 150, '0008\n'],
    ['20000008'],
  ],
  ['an EAN, and no digit that was typed just before it', ['5', 150, '0', 150, '4006381333931\n'], ['4006381333931']],
  ['a code whose Enter comes late', ['12345678', 900, '\n'], ['12345678']],
  [
    'nothing of what a person types',
    ['9', 110, '8', 90, '1234'.split('').flatMap((digit) => [digit, 130]), '56\n'].flat(),
    [],
  ],
  ['nothing of three characters', ['123\n'], []],
  ['nothing when Enter comes late', ['1234', 100, '\n'], []],
])('reads %s', (_, keys, codes) => {
  const onCode = vi.fn();
  render(<Page onCode={onCode} />);
  type(keys);
  expect(onCode.mock.calls.flat()).toEqual(codes);
});

it('keeps a scan that comes during a save for what follows that', async () => {
  const onCode = vi.fn();
  function Saving({ busy }: { busy: boolean }) {
    useTypeAhead(busy && 'save');
    return <Page onCode={onCode} />;
  }
  const { rerender } = render(<Saving busy />);
  type(['1234\n']);
  expect(onCode).not.toHaveBeenCalled();
  rerender(<Saving busy={false} />);
  await vi.waitFor(() => expect(onCode.mock.calls).toEqual([['1234']]));
});

function Payment({ onSubmit }: { onSubmit: () => void }) {
  const [amount, setAmount] = useState<number | null>(99900);
  const [texts, setTexts] = useState<Record<string, string>>({ Note: 'gift ', Search: 'derby' });
  const text = (label: string, code?: 'keep' | 'find') => (
    <TextInput
      label={label}
      code={code}
      value={texts[label]}
      onChange={(typed) => setTexts({ ...texts, [label]: typed })}
    />
  );
  return (
    <AppDialog title="Payment" onClose={vi.fn()} onSubmit={onSubmit}>
      <RupeeField label="Cash" value={amount} onChange={setAmount} />
      {text('Note')}
      {text('Voucher', 'keep')}
      {text('Search', 'find')}
    </AppDialog>
  );
}

it('leaves a number to whoever types it with quick fingers, and its Enter too', () => {
  const onSubmit = vi.fn();
  render(<Payment onSubmit={onSubmit} />);
  const note = screen.getByLabelText<HTMLInputElement>('Note');
  note.focus();
  type(['98', 110, '12', 25, '34', 20, '56', 110, '70\n'], 60, true);
  expect([note.value, onSubmit.mock.calls.length, told()]).toEqual(['gift 9812345670', 1, false]);
});

it('is not upset by the browser, which fills in a field with a key that has no name', () => {
  const onError = vi.fn((event: Event) => event.preventDefault());
  window.addEventListener('error', onError, { once: true });
  fireEvent(document.body, new Event('keydown', { bubbles: true }));
  window.removeEventListener('error', onError);
  expect(onError).not.toHaveBeenCalled();
});

const PERSON = 110;
it.each([
  ['an amount gives a scan back', 'Cash', ['48213905\n'], 5, '999', 0, true],
  ['so does a note, even of a gun that falters', 'Note', ['4', 80, '8213905\t'], 5, 'gift ', 0, true],
  ['what was typed just before a scan stays', 'Note', ['12', 300, '48213905\n'], 5, 'gift 12', 0, true],
  ['a word stays in a note', 'Note', ['wrap\n'], 5, 'gift wrap', 1, false],
  ['but is a code to an amount', 'Cash', ['DIWALI\n'], 5, '999', 0, true],
  ['a field for references keeps it', 'Voucher', ['DIWALI\n'], 5, 'DIWALI', 0, false],
  ['a look-up takes it, though it ends with Tab', 'Search', ['TX8213\t'], 5, 'TX8213', 1, false],
  ['and has the digits of the tag, whatever the keyboard', 'Search', ['TX८२१३\n'], 5, 'TX8213', 1, false],
  ['a quick typist is no gun', 'Cash', ['0000\n'], PERSON, '9990000', 1, false],
])('%s', (_, label, keys, gap, shown, submits, isTold) => {
  const onSubmit = vi.fn();
  // What lies behind a dialog takes no scans.
  const onCode = vi.fn();
  render(
    <>
      <Page onCode={onCode} />
      <Payment onSubmit={onSubmit} />
    </>,
  );
  const field = screen.getByLabelText<HTMLInputElement>(label);
  field.focus();
  type(keys, gap);
  expect([field.value, onSubmit.mock.calls.length, told(), onCode.mock.calls]).toEqual([shown, submits, isTold, []]);
});

it.each([
  ['a figure', { inputMode: 'decimal' }, ['1500', '15/12'], ['48213905', '4006381333931', '85160284100', 'DIWALI']],
  ['a phone number', { type: 'tel' }, ['9847012345', '09847012345'], ['48213905', '85160284100', 'CT0042']],
  ['a name', {}, ['9847012345', '1500', 'gift for 2'], ['48213905', '4006381333931', '85160284100', 'CT0042']],
] as const)('%s keeps what no tag bears, however quickly it comes', (_, attributes, kept, codes) => {
  const onCode = vi.fn();
  render(
    <>
      <Page onCode={onCode} />
      <input {...attributes} />
    </>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox');
  for (const text of [...kept, ...codes]) {
    field.value = '';
    field.focus();
    type([`${text}\t`]);
    expect(field.value).toBe(codes.some((code) => code === text) ? '' : text);
  }
  expect(onCode.mock.calls.flat()).toEqual(codes);
});

it.each([
  ['comes', false, 'Cash', ['', '999'], true],
  ['goes', true, 'Scan', ['48213905', undefined], false],
])('a code stays whole when a dialog %s within it', (_, paying, next, texts, isTold) => {
  const onSubmit = vi.fn();
  function Counter({ paying }: { paying: boolean }) {
    const [code, setCode] = useState('');
    return (
      <>
        <TextInput code="find" label="Scan" value={code} onChange={setCode} />
        {paying && <Payment onSubmit={onSubmit} />}
      </>
    );
  }
  const fieldOf = (label: string) => screen.queryByLabelText<HTMLInputElement>(label);
  const { rerender } = render(<Counter paying={paying} />);
  fieldOf(paying ? 'Cash' : 'Scan')?.focus();
  type(['4821']);
  rerender(<Counter paying={!paying} />);
  fieldOf(next)?.focus();
  now -= 2000;
  type(['3905\n']);
  expect([fieldOf('Scan')?.value, fieldOf('Cash')?.value]).toEqual(texts);
  expect([onSubmit.mock.calls, told()]).toEqual([[], isTold]);
});

it.each([
  ['a scan, which spends no attempt', ['48213905\n'], 5, [], []],
  ['one of a wireless gun', ['48213905\n'], 75, [], []],
  ['a PIN typed at once', ['2468'], PERSON, ['2468'], ['2468']],
  ['one typed on a Hindi keyboard', ['२४६८'], PERSON, ['2468'], ['2468']],
  ['one as fast as a scan, a moment later', ['2468'], 5, [], ['2468']],
  ['one ended by Enter, once', ['2468\n'], 5, ['2468'], ['2468']],
  ['one whose Enter comes late, once', ['2468', 150, '\n'], 5, ['2468'], ['2468']],
])('a PIN pad and %s', (_, keys, gap, atOnce, later) => {
  vi.useFakeTimers();
  const onSubmit = vi.fn();
  render(<PinPad exact={4} onSubmit={onSubmit} />);
  type(keys, gap);
  expect(onSubmit.mock.calls.flat()).toEqual(atOnce);
  expect(screen.queryAllByText(/scan was not taken/)).toHaveLength(later.length === 0 ? 1 : 0);
  vi.runAllTimers();
  expect(onSubmit.mock.calls.flat()).toEqual(later);
});

it('a closed list of choices takes the letters of a person, and none of a scan', () => {
  const NONE = '\u200b';
  vi.useFakeTimers();
  function Mode() {
    const [mode, setMode] = useState('');
    const modes = toOptions(['CARD', 'CASH', '4', 'UPI', 'NET / CU', 'NET'], String);
    return <OptionSelect label="Mode" value={mode} options={modes} onChange={setMode} />;
  }
  render(<Mode />);
  const field = screen.getByLabelText('Mode');
  field.focus();
  type(['48213905\n']);
  act(() => void vi.runAllTimers());
  expect([field.textContent, told()]).toEqual([NONE, true]);
  // A name is understood in part, without its signs and by a later word, and any other word chooses nothing.
  for (const [typed, mode, pace = 120] of [
    ['CHEQUE', NONE, 400],
    ['CASH', 'CASH'],
    ['UPI', 'UPI'],
    ['CASTLE', 'UPI'],
    ['NETCU', 'NET / CU'],
    ['NET', 'NET'],
    ['CARD', 'CARD'],
    ['CU', 'NET / CU'],
    ['CHEQUE', 'NET / CU'],
  ] as const) {
    act(() => type([`${typed}\t`], pace));
    expect(field.textContent).toBe(mode);
    act(() => void vi.advanceTimersByTime(2500));
  }
  expect(told()).toBe(true);
  type(['U']);
  fireEvent.mouseDown(document.body);
  expect(field.textContent).toBe('UPI');
  act(() => void vi.advanceTimersByTime(2500));
  type([' ']);
  act(() => void vi.advanceTimersByTime(1000));
  expect(screen.getAllByRole('option')).toHaveLength(6);
});

it.each([
  ['scanned', true, ['SAVE10\n', 200], 'SAVE10'],
  ['typed just now', true, ['S', 90, 'A', 200, 'V', 90, 'E', 90, '1', 90, '0', 200], 'SAVE10'],
  ['on the last bill', false, [], ''],
])('a coupon that was %s keeps its code, and the next scan is a pair', (_, sought, keys, kept) => {
  guardCursor();
  const onCode = vi.fn();
  function Bill() {
    const [coupon, setCoupon] = useState('');
    return <TextInput code="keep" label="Coupon" value={coupon} onChange={setCoupon} />;
  }
  render(
    <>
      <Page onCode={onCode} />
      <Bill />
    </>,
  );
  const coupon = screen.getByLabelText<HTMLInputElement>('Coupon');
  coupon.focus();
  if (sought) fireEvent.mouseDown(coupon);
  type([...keys, '48213905\n']);
  expect([coupon.value, onCode.mock.calls]).toEqual([kept, [['48213905']]]);
});
