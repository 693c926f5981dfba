import { useEffect, useLayoutEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { useToday } from '#platform/today.ts';

type FilterValue = string | number | boolean;
const CALENDAR_DATE = /^\d{4}-\d{2}-\d{2}$/;

/** Reads a field as the kind of value that its default is; an address can hold anything. */
function readField(text: string, fallback: FilterValue, choices?: readonly FilterValue[]): FilterValue {
  if (choices) return text === '' ? '' : (choices.find((choice) => String(choice) === text) ?? fallback);
  if (typeof fallback === 'boolean') return text === '1';
  if (typeof fallback === 'number') return /^\d+$/.test(text) ? Number(text) : fallback;
  return CALENDAR_DATE.test(fallback) && text !== '' && !CALENDAR_DATE.test(text) ? fallback : text;
}

const writeField = (value: FilterValue) => String(typeof value === 'boolean' ? Number(value) : value);

/**
 * A list's filter, kept in the address so that Back, a reload and a link return to the same rows. Fields at their
 * default stay out of the address, `choices` limits a field to listed values (or none), and changing any other field
 * returns `page` to its default. Default dates follow the day on a page that stays open past midnight.
 */
export function useAddressFilter<Filter extends { [Key in keyof Filter]: FilterValue }>(
  defaults: Filter,
  choices: { [Key in keyof Filter]?: readonly FilterValue[] } = {},
): [Filter, (patch: Partial<Filter>) => void] {
  useToday();
  const [params, setParams] = useSearchParams();
  // The router hands out the old address until it has drawn the new one, which would lose one of two quick changes.
  const latest = useRef(params);
  useEffect(() => {
    latest.current = params;
  }, [params]);

  // A page stays mounted, hidden, while the next one loads. Its search box's late report must not bring it back.
  const hidden = useRef(false);
  useLayoutEffect(() => {
    hidden.current = false;
    return () => {
      hidden.current = true;
    };
  }, []);

  const filter = { ...defaults };
  for (const key in defaults) {
    const text = params.get(key);
    if (text !== null) Object.assign(filter, { [key]: readField(text, defaults[key], choices[key]) });
  }

  function change(patch: Partial<Filter>) {
    if (hidden.current) return;
    const next = new URLSearchParams(latest.current);
    next.delete('page');
    for (const key in defaults) {
      const value = patch[key];
      if (value === defaults[key]) next.delete(key);
      else if (value !== undefined) next.set(key, writeField(value));
    }
    latest.current = next;
    setParams(next, { replace: true });
  }

  return [filter, change];
}

/** One choice out of a list, such as the open tab, kept in the address under `name`. */
export function useAddressChoice<Value extends string>(
  name: string,
  values: readonly Value[],
  fallback: NoInfer<Value>,
): [Value, (value: Value) => void] {
  const [filter, change] = useAddressFilter<Record<string, string>>({ [name]: fallback });
  return [values.find((value) => value === filter[name]) ?? fallback, (value) => change({ [name]: value })];
}
