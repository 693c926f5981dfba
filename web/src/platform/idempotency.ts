import { useState } from 'react';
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
