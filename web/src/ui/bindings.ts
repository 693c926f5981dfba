import { toLatinDigits } from '@mirvo/domain/text.ts';
import { digitsOnly } from '#hands/digits.ts';

/** A value and the way to change it, as every field takes them. */
export interface Binding<Value> {
  value: Value;
  onChange: (value: Value) => void;
}

/** Binds the members of a bound record: `membersOf(field('loyalty'))('enabled')`. */
export function membersOf<Parent extends object>({ value: parent, onChange }: Binding<Parent>) {
  return <Key extends keyof Parent>(key: Key): Binding<Parent[Key]> => ({
    value: parent[key],
    onChange: (value) => onChange({ ...parent, [key]: value }),
  });
}

/** Binds each row of a bound list. */
export function rowsOf<Row>({ value: rows, onChange }: Binding<Row[]>) {
  return rows.map((value, index) => ({
    value,
    onChange: (row: Row) => onChange(rows.with(index, row)),
    remove: () => onChange(rows.toSpliced(index, 1)),
  }));
}

/** For a number field whose setting cannot be empty: clearing it stores 0. */
export function orZero({ value, onChange }: Binding<number>): Binding<number | null> {
  return { value, onChange: (typed) => onChange(typed ?? 0) };
}

/** For a text field whose setting is null when it is empty. */
export function orNull({ value, onChange }: Binding<string | null>): Binding<string> {
  return { value: value ?? '', onChange: (typed) => onChange(typed || null) };
}

/** For a text field that keeps only what `clean` leaves of the typing. */
export function cleaned({ value, onChange }: Binding<string>, clean: (typed: string) => string): Binding<string> {
  return { value, onChange: (typed) => onChange(clean(typed)) };
}

// These cut the text themselves: a field's own limit would count the blanks and dashes of a pasted number.
export const digits =
  (max = Infinity) =>
  (typed: string) =>
    digitsOnly(typed, max);

export const capitalsAndDigits =
  (max: number, signs = '') =>
  (typed: string) =>
    Array.from(toLatinDigits(typed).toUpperCase())
      .filter((letter) => /[A-Z\d]/.test(letter) || signs.includes(letter))
      .slice(0, max)
      .join('');
