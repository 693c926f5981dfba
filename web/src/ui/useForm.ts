import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { ApiError } from '#platform/apiError.ts';
import { textsOnlyOf } from './clashes.ts';
import { isSame, merge } from './merge.ts';

/** What a form was filled in from. `usePosting` reads it again just before the write. */
export interface FormSource {
  /**
   * Answers whether the form shows what stands there now. If not, it does so from then on, beside what was typed. Fails
   * with what somebody else has entered where the person has typed too.
   * `retrying`: the last attempt got no answer, so what is found may be one's own.
   */
  look: (retrying: boolean) => Promise<boolean>;
  /** The form goes on from what it has just saved. */
  saved: () => void;
}

/** `read` answers the values that matter to the write, as the server has them now; `known` are those of the last look. */
type SourceOf<Values> = (read: (known: Values) => Promise<Partial<Values>>) => FormSource;

export interface Form<Values> {
  values: Values;
  /** Whether something was changed since the form began, or began again. */
  isBegun: boolean;
  /**
   * Changes the given fields and keeps the others. What comes late, or several times before the form is drawn again (an
   * answer, a scan), says by a function how it changes the values of that moment.
   */
  set: (patch: Partial<Values> | ((values: Values) => Partial<Values>)) => void;
  /** Starts again from the given values, or from the first ones. */
  reset(values?: Values): void;
  /** Binds one field: `<RupeeField label={…} {...form.field('amount')} />`. */
  field: <Key extends keyof Values>(key: Key) => { value: Values[Key]; onChange: (value: Values[Key]) => void };
  /** For a form that sends back all of a record: `source={form.record(() => readAgain(jobQuery(id)).then(jobForm))}`. */
  record: SourceOf<Values>;
  /** For a step that was filled in from figures, such as what is owed. */
  figures: SourceOf<Values>;
}

/**
 * The state of a form. `initial` is read once: mount the form when its record has loaded or its dialog opens. So is `typed`,
 * what somebody had typed over that before they left it.
 */
export function useForm<Values extends object>(
  initial: Values | (() => Values),
  typed?: Partial<Values>,
): Form<Values> {
  const [first] = useState(initial);
  const [values, setValues] = useState(typed ? { ...first, ...typed } : first);
  const [start, setStart] = useState(first);
  const latest = useRef(values);
  useLayoutEffect(() => void (latest.current = values), [values]);
  /** What the form was filled in from, and what it last sent. */
  const known = useRef({ found: first, sent: first });

  const set = useCallback<Form<Values>['set']>(
    (patch) => setValues((old) => ({ ...old, ...(typeof patch === 'function' ? patch(old) : patch) })),
    [],
  );
  const reset = useCallback(
    (next = first) => {
      known.current = { found: next, sent: next };
      setStart(next);
      setValues(next);
    },
    [first],
  );

  const sourceOf =
    (isRecord: boolean): SourceOf<Values> =>
    (read) => ({
      async look(retrying) {
        // A lost attempt has moved the figures itself. The server knows it by its id, so it goes out again as it was.
        if (retrying && !isRecord) return true;
        const { found: last, sent } = known.current;
        const pressed = latest.current;
        const found = { ...last, ...(await read(last)) };
        const seen = retrying ? [last, sent] : [last];
        const withTheirs = (typed: Values) => merge(seen, typed, found) as Values;
        const withTyped = (typed: Values) => merge(seen, typed, found, true) as Values;
        known.current = { found, sent: pressed };
        // Figures that moved are news even to somebody whose own figure still fits them: a delivery may be in already.
        if (isRecord ? isSame(withTheirs(pressed), pressed) : isSame(found, last)) return true;
        const typed = latest.current;
        if (isRecord && !retrying && !isSame(withTheirs(typed), withTyped(typed))) {
          const entered = textsOnlyOf(
            () => setValues(withTheirs(typed)),
            () => setValues(withTyped(typed)),
          );
          if (entered.length > 0) throw new ApiError('CHANGED_BY_BOTH', 0, { entered: entered.join(', ') });
        }
        // Figures show beside what was typed over them. What no field of a record shows is theirs.
        setValues(isRecord ? withTheirs : withTyped);
        return false;
      },
      saved: () => void (known.current.found = known.current.sent),
    });

  return {
    values,
    isBegun: values !== start,
    set,
    reset,
    field: (key) => ({ value: values[key], onChange: (value) => setValues((old) => ({ ...old, [key]: value })) }),
    record: sourceOf(true),
    figures: sourceOf(false),
  };
}
