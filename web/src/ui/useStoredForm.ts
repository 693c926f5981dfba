import { useState } from 'react';
import { isSame } from './merge.ts';
import { useForm } from './useForm.ts';

/**
 * A form that stays on the screen. It shows what is stored, whoever changes that, until its first edit. From then until it
 * is saved, a refresh takes away nothing that was typed.
 */
export function useStoredForm<Values extends object>(stored: Values) {
  const form = useForm(stored);
  const { values } = form;
  /** What the form held when nothing in it was unsaved. */
  const [settled, settle] = useState(values);
  if (values === settled && !isSame(values, stored)) {
    settle(stored);
    form.reset(stored);
  }
  return {
    ...form,
    /**
     * These values need no saving any more. Whatever was typed since does. What has just been read again shows only in the
     * next turn, and until then the form would go back to what stood there before.
     */
    settle: () => void setTimeout(() => settle(values)),
  };
}
