import { useState } from 'react';
import { isOutcomeUnknown } from './apiError.ts';
import { randomUuid } from './uuid.ts';

export interface IdempotencyKey {
  /** The id to send with every attempt, so that a retry after a time-out or an approval books nothing twice. */
  get: () => string;
  /** Call when the form opens and after a successful save. */
  reset: () => void;
}

function holdIdempotencyKey(): IdempotencyKey {
  let id: string | null = null;
  return {
    get: () => (id ??= randomUuid()),
    reset: () => {
      id = null;
    },
  };
}

export function useHoldIdempotencyKey(): IdempotencyKey {
  const [key] = useState(holdIdempotencyKey);
  return key;
}

const RETRY_MS = 10 * 60_000;
const unanswered = new Map<string, string>();

/** For a write without a form that could hold its id: the same contents again, after a lost answer, go out under the same id. */
export async function postUnderOneId<Answer>(contents: object, post: (id: string) => Promise<Answer>): Promise<Answer> {
  const key = JSON.stringify(contents);
  const id = unanswered.get(key) ?? randomUuid();
  unanswered.delete(key);
  try {
    return await post(id);
  } catch (error) {
    if (isOutcomeUnknown(error)) {
      unanswered.set(key, id);
      setTimeout(() => unanswered.delete(key), RETRY_MS);
    }
    throw error;
  }
}
