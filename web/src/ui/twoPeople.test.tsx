import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import * as fc from 'fast-check';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { TextInput } from './TextInput.tsx';
import { useForm } from './useForm.ts';
import { usePosting } from './usePosting.ts';

const client = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

interface Party {
  name: string;
  city: string | null;
  rates: { refId: string; rate: number }[];
}
interface PartyForm extends Omit<Party, 'city' | 'rates'> {
  city: string;
  rates: { key: number; refId: string; rate: number }[];
}

let keys = 0;
const formOf = ({ name, city, rates }: Party): PartyForm => ({
  name,
  city: city ?? '',
  rates: rates.map((row) => ({ ...row, key: ++keys })),
});
/** Each value by its place, which no two edits fill alike. */
const valuesOf = ({ name, city, rates }: Party | PartyForm) =>
  new Map([['name', name], ['city', city ?? ''], ...rates.map(({ refId, rate }) => [refId, String(rate)] as const)]);

type Answer = 'arrives' | 'lost' | 'never sent';

function openBooks() {
  let stored: Party = { name: 'Anand', city: null, rates: [{ refId: 'Bata', rate: 0 }] };

  /** A screen on the party. What it once showed stays in `seen`. */
  function open() {
    const seen = new Set<string>();
    let answer: Answer = 'arrives';
    const screen = renderHook(
      () => {
        const form = useForm(() => formOf(stored));
        const posting = usePosting(
          async () => {
            const { values } = form;
            const sent = valuesOf(values);
            const undone = [...valuesOf(stored)].filter(([place, value]) => sent.get(place) !== value);
            expect(undone.filter((entry) => !seen.has(String(entry)))).toEqual([]);
            if (answer !== 'never sent') stored = { ...values, city: values.city || null };
            if (answer !== 'arrives') throw new ApiError('NETWORK', 0);
          },
          { inline: true, source: form.record(() => Promise.resolve(formOf(stored))) },
        );
        for (const entry of valuesOf(form.values)) seen.add(String(entry));
        return { form, posting };
      },
      { wrapper },
    );
    return {
      type: (patch: (values: PartyForm) => Partial<PartyForm>) => act(() => screen.result.current.form.set(patch)),
      async save(outcome: Answer = 'arrives') {
        answer = outcome;
        const run = screen.result.current.posting.run();
        await act(() => vi.advanceTimersByTimeAsync(1000));
        return run;
      },
    };
  }
  return { open, stored: () => valuesOf(stored) };
}

const step = fc.record({
  who: fc.nat(1),
  does: fc.constantFrom('name', 'Bata', 'new rate', 'save', 'save'),
  answer: fc.constantFrom<Answer>('arrives', 'lost', 'never sent'),
});

it('what two people type on one record is in the books after a second press, and neither undoes what they have not seen', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { maxLength: 14 }), async (steps) => {
      const books = openBooks();
      const people = [books.open(), books.open()];
      const typed = new Map<string, { who: Set<number>; value: string }>();
      for (const [at, { who, does, answer }] of steps.entries()) {
        const person = people[who];
        if (does === 'save') {
          // oxlint-disable-next-line no-await-in-loop -- One thing happens after another.
          await person?.save(answer);
          continue;
        }
        const place = does === 'new rate' ? `brand ${at}` : does;
        typed.set(place, { who: new Set(typed.get(place)?.who).add(who), value: String(at + 1) });
        person?.type(({ rates }) =>
          does === 'name'
            ? { name: String(at + 1) }
            : { rates: [...rates.filter((row) => row.refId !== place), { key: ++keys, refId: place, rate: at + 1 }] },
        );
      }
      for (const person of people) {
        // oxlint-disable-next-line no-await-in-loop -- One saves after the other.
        expect((await person.save()) || (await person.save())).toBe(true);
      }
      for (const [place, { who, value }] of typed)
        if (who.size === 1) expect([place, books.stored().get(place)]).toEqual([place, value]);
      cleanup();
    }),
    { numRuns: 300 },
  );
});

it('what one’s own lost attempt has moved is told of once', async () => {
  let owed = 100;
  const outcomes = ['NETWORK', 'ID_CONFLICT', null];
  const { result } = renderHook(
    () => {
      const form = useForm({ owed });
      const pay = () => {
        const code = outcomes.shift();
        if (code === 'NETWORK') owed = 60;
        if (code) throw new ApiError(code, code === 'NETWORK' ? 0 : 409);
      };
      const posting = usePosting(pay, { inline: true, source: form.figures(() => Promise.resolve({ owed })) });
      return { form, posting };
    },
    { wrapper },
  );
  async function press() {
    const run = result.current.posting.run();
    await act(() => vi.advanceTimersByTimeAsync(1000));
    return run;
  }
  expect([await press(), await press()]).toEqual([false, false]);
  expect(result.current.form.values.owed).toBe(60);
  expect(await press()).toBe(true);
});

it('beside figures that have moved, what was typed stays, and what was left as proposed follows', async () => {
  // Another server leaves out what is empty.
  const due = (pairs: object) => ({ blocks: [{ articleId: 'derby', sizeScaleId: undefined, pairs }] });
  let found = due({ 7: 7, 8: 7 });
  const post = vi.fn<() => void>();
  const { result } = renderHook(
    () => {
      const form = useForm(found);
      return { form, posting: usePosting(post, { inline: true, source: form.figures(async () => found) }) };
    },
    { wrapper },
  );
  act(() => result.current.form.set(due({ 7: 4, 8: 7 })));
  for (const left of [6, 5]) {
    found = due({ 7: left, 8: left });
    const run = result.current.posting.run();
    // oxlint-disable-next-line no-await-in-loop -- More comes in after the first look.
    await act(() => vi.advanceTimersByTimeAsync(1000));
    // oxlint-disable-next-line no-await-in-loop
    expect([await run, result.current.form.values]).toEqual([false, due({ 7: 4, 8: left })]);
  }
});

it('where two have changed the same field, the second keeps what she typed, and is told what the first has entered', async () => {
  let stored = { phone: '9847000001', city: 'Kochi' };
  const post = vi.fn<(values: typeof stored) => void>();
  let posting: { run: () => Promise<boolean>; error: unknown } | undefined;
  function Screen() {
    const form = useForm(stored);
    posting = usePosting(() => post(form.values), { inline: true, source: form.record(async () => stored) });
    return (
      <>
        <TextInput label="Phone" {...form.field('phone')} />
        <TextInput label="City" {...form.field('city')} />
      </>
    );
  }
  render(<Screen />, { wrapper });
  async function save() {
    const run = posting?.run();
    await act(() => vi.advanceTimersByTimeAsync(1000));
    return run;
  }
  fireEvent.change(screen.getByLabelText('Phone'), { target: { value: '9847000002' } });
  stored = { phone: '9847000003', city: 'Thrissur' };
  expect(await save()).toBe(false);
  expect(posting?.error).toMatchObject({ code: 'CHANGED_BY_BOTH', details: { entered: 'Phone: 9847000003' } });
  expect(await save()).toBe(true);
  expect(post.mock.calls).toEqual([[{ phone: '9847000002', city: 'Thrissur' }]]);
});
