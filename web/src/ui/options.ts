import type { ReactNode } from 'react';

/** One choice of a select, a row of chips or a tab bar. */
export interface Option<Value> {
  value: Value;
  label: ReactNode;
  disabled?: boolean;
}

export const toOptions = <Value>(values: readonly Value[], label: (value: Value) => string): Option<Value>[] =>
  values.map((value) => ({ value, label: label(value) }));

/** The options of records that are picked by id and shown by name. */
export const namedOptions = (records: readonly { id: string; name: string }[]): Option<string>[] =>
  records.map(({ id, name }) => ({ value: id, label: name }));

/** Puts the empty choice ("All", "None") in front. */
export const withEmpty = <Value>(label: string, options: readonly Option<Value>[]): Option<Value | ''>[] => [
  { value: '', label },
  ...options,
];

export const labelWithCount = (label: ReactNode, count: number | null | undefined): ReactNode =>
  count == null ? label : [label, ` · ${count}`];
