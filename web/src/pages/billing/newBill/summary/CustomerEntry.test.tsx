/*
 * Drives CustomerEntry as a cashier would, with a cart store from its own factory and a mocked
 * HTTP module whose answers each test decides. Numbers are typed through change events, and the
 * outcome is read from the store rather than from the screen. The component gets newCustomer as a
 * prop, so a test whose flow depends on it must render again with what the store holds. Lookups
 * pause on real timers, which is why most outcomes are waited for.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Activity } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { apiGet } from '#platform/http.ts';
import { createCartStore } from '../state/cartStore.ts';
import { CustomerEntry } from './CustomerEntry.tsx';

// Vitest hoists this above the imports, so the customer search gets the mocked module too.
vi.mock('#platform/http.ts');
/**
 * Props that the tests mostly leave alone. They are spread, so a test that needs its own value,
 * such as replaced, has to pass it after the spread. The object is shared, and so is its
 * mobileField ref.
 */
const IDLE = {
  replaced: null,
  onReplaced: vi.fn(),
  onFound: vi.fn(),
  mobileField: { current: null },
  onFindByName: vi.fn(),
  onScan: vi.fn(),
};
afterEach(() => {
  cleanup();
  sessionStorage.clear();
});

// A hidden Activity keeps state and refs but cleans up effects. The lookup that was started by
// typing must outlive that and still put its customer on the bill.
test('a mobile typed just before the lock finds its customer after it', async () => {
  const anita = { id: 'c1', name: 'Anita', phone: '9847055555' };
  // Holds the answer back until the entry has been hidden.
  const answer = Promise.withResolvers<unknown>();
  vi.mocked(apiGet).mockReturnValueOnce(answer.promise);
  const store = createCartStore();
  const bill = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <CustomerEntry store={store} newCustomer={null} online {...IDLE} />
    </Activity>
  );
  const { rerender } = render(bill('visible'));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: anita.phone } });
  rerender(bill('hidden'));
  await act(async () => answer.resolve([anita]));
  await act(async () => rerender(bill('visible')));
  await vi.waitFor(() => expect(store.cart().customer).toEqual(anita));
});

// A first number wins over a second one, whatever the order of the answer. With both on file Ravi
// comes first in the list, but has 9847055555 only as altPhone, so Sita is taken. Her number also
// shows that +91 and spaces don't count in the comparison.
test.each([
  ['who has it as a second number', ['Ravi'], 'Ravi'],
  ['whose first number it is', ['Ravi', 'Sita'], 'Sita'],
])('a mobile finds the customer %s', async (_, onFile, name) => {
  const found = [
    { id: 'c1', name: 'Ravi', phone: '9847011111', altPhone: '9847055555' },
    { id: 'c2', name: 'Sita', phone: '+91 98470 55555' },
  ];
  vi.mocked(apiGet).mockResolvedValueOnce(found.filter((customer) => onFile.includes(customer.name)));
  const store = createCartStore();
  render(<CustomerEntry store={store} newCustomer={null} online {...IDLE} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '9847055555' } });
  await vi.waitFor(() => expect(store.cart().customer?.name).toBe(name));
});

test('a new number that has come on file meanwhile is found when its bill is taken off hold', async () => {
  const anita = { id: 'c1', name: 'Anita', phone: '9847055555', gstin: '29AAPFU0939F1ZV' };
  vi.mocked(apiGet).mockResolvedValueOnce([anita]);
  const store = createCartStore();
  const newCustomer = { name: '', phone: anita.phone };
  const { rerender } = render(<CustomerEntry store={store} newCustomer={null} online {...IDLE} />);
  // The store must hold the number before the answer comes, or the answer is dropped as one for
  // another number. The render below then changes newCustomer from null to that number, which
  // starts the second lookup.
  store.update({ newCustomer });
  rerender(<CustomerEntry store={store} newCustomer={newCustomer} online {...IDLE} />);
  await vi.waitFor(() => expect(store.cart()).toMatchObject({ customer: anita, newCustomer: null }));
});

// Offline no search is sent, and the number is kept as a new customer's, marked unanswered. The
// change of online to true runs the effect that looks it up again.
test('a mobile that is typed offline is nobody known until the line is back', async () => {
  const ravi = { id: 'c1', name: 'Ravi', phone: '9847055555' };
  const store = createCartStore();
  const { rerender } = render(<CustomerEntry store={store} newCustomer={null} online={false} {...IDLE} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: ravi.phone } });
  await vi.waitFor(() => expect(store.cart().newCustomer).toMatchObject({ phone: ravi.phone, unanswered: true }));

  const entry = (online: boolean) => (
    <CustomerEntry store={store} newCustomer={store.cart().newCustomer} online={online} {...IDLE} />
  );
  rerender(entry(false));
  vi.mocked(apiGet).mockResolvedValueOnce([ravi]);
  rerender(entry(true));
  await vi.waitFor(() => expect(store.cart()).toMatchObject({ customer: ravi, newCustomer: null }));
});

test('a mobile typed with its 91 on a phone, whose keys have no names, is looked up once it is whole', async () => {
  const ravi = { id: 'c1', name: 'Ravi', phone: '9847055555' };
  // Calls of earlier tests are cleared, since the count below must be of this test alone. The
  // answer isn't limited to one call, so a surplus search would be answered as well and show in
  // the count.
  const lookUp = vi.mocked(apiGet).mockClear().mockResolvedValue([ravi]);
  const store = createCartStore();
  render(<CustomerEntry store={store} newCustomer={null} online {...IDLE} />);
  const field = screen.getByRole('textbox');
  for (const value of ['9198470555', '91984705555', '919847055555']) {
    // The first ten digits, 9198470555, look like a whole mobile and start a wait. Were this
    // nameless key taken for one that ends the wait, act would let that search go out before the
    // next digit, making two calls.
    await act(async () => fireEvent.keyDown(field, { key: 'Unidentified' }));
    fireEvent.change(field, { target: { value } });
  }
  await vi.waitFor(() => expect(store.cart().customer?.name).toBe('Ravi'));
  expect(lookUp).toHaveBeenCalledOnce();
});

// Typing clears newCustomer from the store at the first change, so the name has to be remembered
// by the component, through incomplete numbers such as 98550 too. It comes back once a whole
// number turns out to be nobody's.
test.each([
  ['put right', ['980000003', '9800000035']],
  ['overtyped in one digit', ['9800000035']],
  ['typed anew', ['9', '98550', '9855001110']],
])('the name of a new customer stays when the number is %s', async (_, values) => {
  vi.mocked(apiGet).mockResolvedValue([]);
  const store = createCartStore();
  const newCustomer = { name: 'Meera', phone: '9800000032' };
  store.update({ newCustomer });
  const { rerender } = render(<CustomerEntry store={store} newCustomer={newCustomer} online {...IDLE} />);
  // The name has a text box as well; the number's comes first.
  const [field] = screen.getAllByRole('textbox');
  for (const value of values) {
    if (field) fireEvent.change(field, { target: { value } });
    rerender(<CustomerEntry store={store} newCustomer={store.cart().newCustomer} online {...IDLE} />);
  }
  await vi.waitFor(() => expect(store.cart().newCustomer).toEqual({ name: 'Meera', phone: values.at(-1) }));
});

test('a bill whose number was emptied is for nobody, also while another customer is looked for by name', () => {
  const binu = { id: 'c2', name: 'Binu', phone: '9847066666' };
  const store = createCartStore();
  // Binu has to be on the bill first, otherwise the last check would pass without anything being
  // removed.
  store.serve({ customer: binu, newCustomer: null });
  render(<CustomerEntry store={store} newCustomer={null} online {...IDLE} replaced={binu} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '' } });
  fireEvent.click(screen.getByRole('button'));
  expect(store.cart().customer).toBeNull();
});
