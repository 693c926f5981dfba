import { useRef, useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { sendAs } from '#platform/attempts.ts';
import { randomUuid } from '#platform/uuid.ts';
import { isSame } from '#ui/merge.ts';
import type { FormSource } from '#ui/useForm.ts';

export type Ticks = ReturnType<typeof useTicks>;

/** A set of ticked keys. */
export function useTicks() {
  const [ticked, setTicked] = useState<readonly string[]>([]);
  const has = (key: string) => ticked.includes(key);
  const untick = (keys: readonly string[]) => setTicked((old) => old.filter((key) => !keys.includes(key)));
  return {
    has,
    choice: (key: string) => ({
      chosen: has(key),
      toggle: () => (has(key) ? untick([key]) : setTicked([...ticked, key])),
    }),
    untick,
    clear: () => setTicked([]),
  };
}

/** Posts a group under an id that lasts until it is booked, so that a retry after a lost answer books nothing twice. */
export function useGroupPosting() {
  const ids = useRef(new Map<string, string>());
  return async <Answer>(group: string, post: (id: string) => Promise<Answer>): Promise<Answer> => {
    const id = ids.current.get(group) ?? randomUuid();
    ids.current.set(group, id);
    try {
      const answer = await sendAs(id, () => post(id));
      ids.current.delete(group);
      return answer;
    } catch (error) {
      // The earlier attempt was booked after all, so whatever is sent next is a new document.
      if (isApiErrorCode(error, 'ID_CONFLICT')) ids.current.delete(group);
      throw error;
    }
  };
}

/**
 * The server's answer to "what would this request do?". The answer, or the failure, shows only while the request is the
 * one that was asked about, however late it comes. `id` is for applying it: one for each preview. `source` asks again
 * before that, and shows the new answer when it differs in `whatCounts`.
 */
export function usePreview<Request, Answer>(
  request: Request,
  ask: (request: Request) => Promise<Answer>,
  whatCounts: (answer: Answer) => unknown = (answer) => answer,
) {
  const signature = JSON.stringify(request);
  const [asked, setAsked] = useState<{ signature: string; id: string; answer?: Answer; error?: unknown } | null>(null);
  if (asked && asked.signature !== signature) setAsked(null);

  async function run() {
    const id = randomUuid();
    setAsked({ signature, id });
    const outcome = await ask(request).then(
      (answer) => ({ answer }),
      (error: unknown) => ({ error }),
    );
    setAsked((current) => (current?.id === id ? { ...current, ...outcome } : current));
  }

  const source: FormSource = {
    async look(retrying) {
      if (retrying || !asked?.answer) return true;
      const answer = await ask(request);
      if (isSame(whatCounts(asked.answer), whatCounts(answer))) return true;
      setAsked({ signature, id: randomUuid(), answer });
      return false;
    },
    saved: () => undefined,
  };

  return {
    run,
    source,
    drop: () => setAsked(null),
    busy: asked !== null && !asked.answer && !asked.error,
    id: asked?.id,
    answer: asked?.answer,
    error: asked?.error,
  };
}
