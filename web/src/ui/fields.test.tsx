/*
 * Checks what the entry fields make of typed, pasted and half-finished text: what the box shows,
 * what value the form gets, and whether that form may then be saved. Most cases draw a field
 * inside `Held`, which keeps the value in state and prints it as JSON for `held` to read back.
 * `type` puts text into a box, and `codeOf(requireReadFields)` turns a refusal to save into a code
 * to compare. Tests that depend on today's date set a fake clock before they draw.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { DateField } from './DateField.tsx';
import { DateRangeChips } from './DateRangeChips.tsx';
import { IntegerField } from './IntegerField.tsx';
import { ManySelect } from './ManySelect.tsx';
import { OptionSelect } from './OptionSelect.tsx';
import { PercentField } from './PercentField.tsx';
import { PhoneInput } from './PhoneInput.tsx';
import { PinPad } from './PinPad.tsx';
import { RupeeField } from './RupeeField.tsx';
import { requireReadFields } from './unreadFields.ts';

// The queries by role throw when two elements match, so a field left over from the case before
// would break the next.
afterEach(cleanup);

/**
 * Draws one field from a value and its setter, so that a single table can send different kinds of
 * field through `Held`.
 */
type Bind<Value> = (field: { value: Value; onChange: (value: Value) => void }) => ReactNode;

/**
 * `first` only starts the state. From then on the value changes through the field's own
 * `onChange`, as it would in a form.
 */
function Held<Value>({ first, bind }: { first: Value; bind: Bind<Value> }) {
  const [value, onChange] = useState(first);
  return (
    <>
      {bind({ value, onChange })}
      <output>{JSON.stringify(value)}</output>
    </>
  );
}

/**
 * An `output` element has the role "status". JSON keeps null apart from an empty string, and 5
 * from "5".
 */
const held = (): unknown => JSON.parse(screen.getByRole('status').textContent);
const box = () => screen.getByRole<HTMLInputElement>('textbox');
/**
 * Replaces the whole text in one change event and does not move the cursor. Half-typed stages are
 * therefore passed as texts one after the other, and tests fire focus and blur themselves.
 */
const type = (input: HTMLElement, value: string) => fireEvent.change(input, { target: { value } });

/**
 * Null when the check passes. An error of another kind comes back as its text, so that it shows up
 * in the comparison and cannot pass for the expected code.
 */
function codeOf(check: () => void): string | null {
  try {
    check();
    return null;
  } catch (error) {
    return error instanceof ApiError ? error.code : String(error);
  }
}

describe('number fields', () => {
  const rupees: Bind<number | null> = (field) => <RupeeField {...field} />;
  const percent: Bind<number | null> = (field) => <PercentField {...field} />;
  const pairs: Bind<number | null> = (field) => <IntegerField {...field} min={1} max={99} />;
  // Turns an emptied box into 0. The 0 comes back as the field's value, and the box must still
  // stay empty.
  const neverEmpty: Bind<number | null> = ({ value, onChange }) => (
    <RupeeField value={value} onChange={(paise) => onChange(paise ?? 0)} />
  );

  // Rupees are held in paise and percentages in hundredths: "125.50" gives 12,550 and "12.50%"
  // gives 1250. "12." keeps its dot, so that decimals can follow, but already holds 1200. Text
  // that cannot be read, such as "1.2.3", stays in the box and holds null. "1x50" in a count ends
  // at 99, the most that field takes.
  it.each([
    ['₹1,200', '1200', 120_000, rupees],
    ['12.', '12.', 1200, rupees],
    ['1.2.3', '1.2.3', null, rupees],
    ['Rs. 1,250/-', '1250', 125_000, rupees],
    ['5 %', '5%', null, rupees],
    ['₹50', '₹50', null, percent],
    ['१२५.५०', '125.50', 12_550, rupees],
    ['১২', '12', 12, pairs],
    ['12.50%', '12.50', 1250, percent],
    ['1x50', '99', 99, pairs],
    ['12.00', '12', 12, pairs],
    ['', '', null, pairs],
    ['', '', 0, neverEmpty],
  ])('typing "%s" shows "%s" and holds %s', (typed, shown, value, bind) => {
    // No row expects 50, so a field that failed to report its change would be noticed.
    render(<Held first={50} bind={bind} />);
    type(box(), typed);
    expect([box().value, held()]).toEqual([shown, value]);
  });

  // A 0 typed over a 1 becomes 10. Typed over a 10 it stays as 0, since 20 or 05 may be on its
  // way, and turns into the least count of 1 when the field is left.
  it.each([
    [1, ['0'], '10', '10'],
    [10, ['0', '20'], '20', '20'],
    [10, ['0'], '0', '1'],
    [10, ['', '0', '05'], '5', '5'],
  ])(
    'a count of at least 1 that holds %s and is typed as %j shows "%s", and then "%s"',
    (first, texts, shown, left) => {
      render(<Held<number | null> first={first} bind={pairs} />);
      texts.forEach((text) => type(box(), text));
      // Asked before the blur, which corrects the text. Where the shown text still differs from
      // what will be left, saving has to be refused.
      expect([box().value, codeOf(requireReadFields)]).toEqual([shown, shown === left ? null : 'VALIDATION']);
      fireEvent.blur(box());
      expect([box().value, held()]).toEqual([left, Number(left)]);
    },
  );

  it.each([rupees, pairs])('a word that goes astray leaves the figure as it is', (bind) => {
    render(<Held first={50} bind={bind} />);
    // With the whole figure selected, a letter that got through would replace it.
    box().select();
    // `fireEvent` answers false when the key's default was prevented: N, the space and + are
    // stopped, and 5 is let in.
    expect(Array.from('N +5').map((key) => fireEvent.keyDown(box(), { key }))).toEqual([false, false, false, true]);
  });

  // The mock setter changes nothing, so the new text can only come from the new `value`.
  it('follows a value that is changed from outside', () => {
    const { rerender } = render(<RupeeField value={5050} onChange={vi.fn()} />);
    expect(box().value).toBe('50.5');
    rerender(<RupeeField value={100} onChange={vi.fn()} />);
    expect(box().value).toBe('1');
  });
});

// A date past the other end takes that end along: From on 15 March moves To there as well. A year
// still being typed, an emptied field or a pause must not do so. In the fifth row To passes
// through January and 1 March, yet From stays on the 10th, because To ends on the 11th.
it.each([
  ['From', ['2026-03-15'], '2026-03-15', '2026-03-15'],
  ['To', ['2026-03-05'], '2026-03-05', '2026-03-05'],
  ['To', ['2026-03-20'], '2026-03-10', '2026-03-20'],
  ['To', ['0002-03-12'], '2026-03-10', '2026-03-12'],
  ['To', ['2026-01-12', 'pause', '2026-03-12', '2026-03-01', 'pause', '2026-03-11'], '2026-03-10', '2026-03-11'],
  ['From', [''], '2026-03-10', '2026-03-12'],
  ['To', ['15/3'], '2026-03-10', '2026-03-15'],
])('the range of 10 to 12 March with %s typed as %j runs from %s to %s', (label, dates, from, to) => {
  vi.useFakeTimers({ now: new Date('2026-12-29') });
  // Runs even if an expectation fails, so the fake clock does not leak into later tests.
  onTestFinished(() => void vi.useRealTimers());
  render(<Held first={{ from: '2026-03-10', to: '2026-03-12' }} bind={(field) => <DateRangeChips {...field} />} />);
  const field = screen.getByLabelText(label);
  fireEvent.focus(field);
  for (const date of dates) {
    if (date !== 'pause') type(field, date);
    else act(() => void vi.advanceTimersByTime(1000));
  }
  fireEvent.blur(field);
  expect(held()).toEqual({ from, to });
});

// An untouched entry moves on to the new day, and so does one that was emptied again. A day that
// was typed stays, even the 27th, which was today when it was typed.
it.each([
  [[], '2026-12-28'],
  [['2026-12-26', '2026-12-27'], '2026-12-27'],
  [['2026-12-26', ''], '2026-12-28'],
])('on a page that is open past midnight, the day of a new entry typed as %j becomes %s', (dates, day) => {
  vi.useFakeTimers({ now: new Date('2026-12-27T23:59:30+05:30') });
  onTestFinished(() => void vi.useRealTimers());
  render(<Held first="2026-12-27" bind={(field) => <DateField look="back" orToday label="Date" {...field} />} />);
  const field = screen.getByLabelText('Date');
  for (const date of dates) type(field, date);
  fireEvent.blur(field);
  // The clock starts at 23:59:30 in India, so a minute later it is 00:00:30 on the 28th.
  act(() => void vi.advanceTimersByTime(60_000));
  expect(held()).toBe(day);
});

// The 28th lies past the limit: its text stays, saving is refused, and the value is back at 20
// December, not at the 2 December typed on the way. An emptied field gets its old date back.
it.each([
  [['2/12/2026', '28/12/2026'], '28/12/2026', '2026-12-20', 'VALIDATION'],
  [['5/12/20', '5/12/202', '5/12/2026'], '05-12-2026', '2026-12-05', null],
  [['5/12/20', '5/12/'], '05-12-2026', '2026-12-05', null],
  [[''], '20-12-2026', '2026-12-20', null],
])('a date of 27 December at most, typed as %j, shows %s and holds %s', (dates, shown, date, failure) => {
  render(
    <Held first="2026-12-20" bind={(field) => <DateField look="back" label="Date" max="2026-12-27" {...field} />} />,
  );
  const field = screen.getByLabelText<HTMLInputElement>('Date');
  fireEvent.focus(field);
  dates.forEach((typed) => type(field, typed));
  fireEvent.blur(field);
  expect([field.value, held(), codeOf(requireReadFields)]).toEqual([shown, date, failure]);
});

// With a field of its own, the dialog is what gets saved, so the unread date behind it does not
// count. Without one, that date still blocks.
it.each([
  ['with a field of its own saves only that', <input key="own" />, null],
  ['that only asks to confirm saves what lies behind it', null, 'VALIDATION'],
])('a dialog %s', (_, own, failure) => {
  render(
    <>
      <Held first="2026-12-20" bind={(field) => <DateField look="back" label="Date" max="2026-12-27" {...field} />} />
      <div role="dialog">{own}</div>
    </>,
  );
  type(screen.getByLabelText('Date'), '2026-12-28');
  expect(codeOf(requireReadFields)).toBe(failure);
});

// Both texts hold null, so the value alone cannot tell an unreadable amount from an empty one.
// Only the check before saving does.
it('an amount that cannot be read keeps its form from being saved as if it were empty', () => {
  render(<Held<number | null> first={50_00} bind={(field) => <RupeeField {...field} />} />);
  type(box(), '1.2.3');
  expect(codeOf(requireReadFields)).toBe('VALIDATION');
  type(box(), '');
  expect(codeOf(requireReadFields)).toBe(null);
});

// Ten digits after +91 are held bare. With nine, the number keeps its country code and passes, as
// a foreign one does. Eleven digits without a plus are refused.
it.each([
  ['+91 98470 55555', '9847055555', null],
  ['+91 98470 5555', '+91984705555', null],
  ['98470555551', '98470555551', 'VALIDATION'],
  ['+971 50 123 4567', '+971501234567', null],
])('a mobile pasted as "%s" is held as "%s"', (pasted, phone, failure) => {
  render(<Held first="" bind={(field) => <PhoneInput {...field} />} />);
  type(box(), pasted);
  expect([held(), codeOf(requireReadFields)]).toEqual([phone, failure]);
});

it('Tab takes the choice that an open list marks, and goes on from the field', () => {
  const options = ['Shop', 'Godown'].map((name) => ({ value: name, label: name }));
  render(<Held first="Shop" bind={(field) => <OptionSelect label="From" options={options} {...field} />} />);
  fireEvent.mouseDown(screen.getByRole('combobox'));
  // True means that the default was not prevented, so the browser still moves on. It starts from
  // the focused element, which is why the focus must be back on the combobox.
  const isLeftToBrowser = fireEvent.keyDown(screen.getByRole('option', { name: 'Godown' }), { key: 'Tab' });
  expect([held(), isLeftToBrowser]).toEqual(['Godown', true]);
  expect(document.activeElement?.getAttribute('role')).toBe('combobox');
});

// "gone" is neither among the options nor among the names, and must still survive the choice of
// another brand.
it('a list keeps what is no longer on offer, and its form is not saved while a name is half typed', () => {
  const names: Record<string, string> = { b: 'Bata', p: 'Paragon' };
  const bind: Bind<string[]> = (field) => (
    <ManySelect label="Brands" options={['b', 'p']} nameOf={(id) => names[id] ?? ''} {...field} />
  );
  render(<Held first={['gone', 'b']} bind={bind} />);
  const field = screen.getByRole<HTMLInputElement>('combobox');
  type(field, 'Para');
  fireEvent.blur(field);
  expect([field.value, codeOf(requireReadFields)]).toEqual(['Para', 'VALIDATION']);
  type(field, 'Parag');
  fireEvent.click(screen.getByRole('option', { name: 'Paragon' }));
  expect([held(), codeOf(requireReadFields)]).toEqual([['gone', 'b', 'p'], null]);
});

describe('PinPad', () => {
  // Sent to the window, as the pad hears keys without being focused.
  const press = (keys: string) => keys.split(' ').forEach((key) => fireEvent.keyDown(window, { key }));

  // With `exact` the fourth digit submits by itself; otherwise Enter does, but not after three
  // digits. Six digits are the most: the 7 is dropped, so Backspace removes the 6 and leaves
  // 12345.
  it.each([
    [4, '1 2 3 4 5', ['1234']],
    [undefined, '1 2 3 Enter', []],
    [undefined, '1 2 3 4 5 6 7 Backspace Enter', ['12345']],
  ])('with exact %s, the keys %s submit %j', (exact, keys, pins) => {
    const onSubmit = vi.fn();
    render(<PinPad exact={exact} onSubmit={onSubmit} />);
    press(keys);
    expect(onSubmit.mock.calls.flat()).toEqual(pins);
  });

  it('takes no keys while busy and starts again after an error', () => {
    const onSubmit = vi.fn();
    const { rerender } = render(<PinPad exact={4} onSubmit={onSubmit} />);
    press('1 2');
    rerender(<PinPad exact={4} onSubmit={onSubmit} busy />);
    press('3 4');
    rerender(<PinPad exact={4} onSubmit={onSubmit} error="Wrong PIN" />);
    press('5 6 7 8');
    // Had the 3 and 4 counted, 1234 would have been sent. Had the 1 and 2 outlived the error, it
    // would have been 1256.
    expect(onSubmit.mock.calls).toEqual([['5678']]);
  });

  it('leaves the keys of the browser alone', () => {
    const onSubmit = vi.fn();
    render(<PinPad exact={4} onSubmit={onSubmit} />);
    // If this 0 counted, the pad would submit 0123.
    fireEvent.keyDown(window, { key: '0', ctrlKey: true });
    press('1 2 3 4');
    expect(onSubmit.mock.calls).toEqual([['1234']]);
  });
});
