import { isOutcomeUnknown } from './apiError.ts';
import { isRecord } from './record.ts';

/** By address, what went out without an id and got no answer. */
const unanswered = new Map<string, Set<string>>();
let doubles = 0;

/**
 * A body with an id is known again by the server, which refuses other contents under it. Without one, a retry that was
 * changed is a record of its own, and the first attempt may stand beside it.
 */
export async function watchAttempts<Answer>(path: string, body: unknown, post: () => Promise<Answer>): Promise<Answer> {
  const contents = isRecord(body) && !body.id ? JSON.stringify(body) : null;
  try {
    const answer = await post();
    if (contents !== null && [...(unanswered.get(path) ?? [])].some((other) => other !== contents)) doubles++;
    unanswered.delete(path);
    return answer;
  } catch (error) {
    if (contents !== null && isOutcomeUnknown(error)) unanswered.set(path, new Set(unanswered.get(path)).add(contents));
    throw error;
  }
}

/** How often so far a record may have been added beside that of a first attempt. */
export const possibleDoubles = () => doubles;
