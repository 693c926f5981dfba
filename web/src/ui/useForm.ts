import { useCallback, useState } from 'react';

export interface Form<Values> {
  values: Values;
  /**
   * Changes the given fields and keeps the others. What comes late, or several times before the form is drawn again (an
   * answer, a scan), says by a function how it changes the values of that moment.
   */
  set: (patch: Partial<Values> | ((values: Values) => Partial<Values>)) => void;
  /** Starts again from the given values, or from the first ones. */
  reset: (values?: Values) => void;
  /** Binds one field: `<RupeeField label={…} {...form.field('amount')} />`. */
  field: <Key extends keyof Values>(key: Key) => { value: Values[Key]; onChange: (value: Values[Key]) => void };
}

/** The state of a form. `initial` is read once: mount the form when its record has loaded or its dialog opens. */
export function useForm<Values extends object>(initial: Values | (() => Values)): Form<Values> {
  const [first] = useState(initial);
  const [values, setValues] = useState(first);
  const set = useCallback<Form<Values>['set']>(
    (patch) => setValues((old) => ({ ...old, ...(typeof patch === 'function' ? patch(old) : patch) })),
    [],
  );
  const reset = useCallback((next?: Values) => setValues(next ?? first), [first]);
  return {
    values,
    set,
    reset,
    field: (key) => ({ value: values[key], onChange: (value) => setValues((old) => ({ ...old, [key]: value })) }),
  };
}
