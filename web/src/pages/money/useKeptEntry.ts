import { useRef } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import type { Form } from '#ui/useForm.ts';

/** An entry whose typing outlasts the closing of its dialog, until the person has learnt that it is booked. */
export function useKeptEntry<Values extends object>(
  form: Form<Values>,
  blank: Partial<Values>,
  post: (id: string) => Promise<unknown>,
) {
  const isBooked = useRef(false);
  return {
    async save(id: string): Promise<void> {
      isBooked.current = false;
      try {
        await post(id);
      } catch (error) {
        isBooked.current = isApiErrorCode(error, 'ID_CONFLICT');
        throw error;
      }
      // Whoever did not wait for the answer may have typed the next one by now.
      form.set((now) => (now === form.values ? blank : {}));
    },
    leave(): void {
      if (isBooked.current) form.set(blank);
      isBooked.current = false;
    },
  };
}
