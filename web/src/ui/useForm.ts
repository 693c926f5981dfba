import { useCallback, useState } from 'react';

export interface Form<Values> {
  values: Values;
  /** Changes the given fields and keeps the others. */
  set: (patch: Partial<Values>) => void;
  /** Starts again from the given values, or from the first ones. */
  reset: (values?: Values) => void;
  /** Binds one field: `<RupeeField label={…} {...form.field('amount')} />`. */
  field: <Key extends keyof Values>(key: Key) => { value: Values[Key]; onChange: (value: Values[Key]) => void };
}

/** The state of a form. `initial` is read once: mount the form when its record has loaded or its dialog opens. */
export function useForm<Values extends object>(initial: Values | (() => Values)): Form<Values> {
  const [first] = useState(initial);
  const [values, setValues] = useState(first);
  const set = useCallback((patch: Partial<Values>) => setValues((old) => ({ ...old, ...patch })), []);
  const reset = useCallback((next?: Values) => setValues(next ?? first), [first]);
  return {
    values,
    set,
    reset,
    field: (key) => ({ value: values[key], onChange: (value) => setValues((old) => ({ ...old, [key]: value })) }),
  };
}
