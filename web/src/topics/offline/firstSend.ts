import { isNetworkError, isOutcomeUnknown } from '#platform/apiError.ts';
import { offlineState } from './offlineState.ts';
import { addToOutbox, changeOutboxEntry, type NewEntry } from './outbox.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope } from './scope.ts';
import { refusalOf, withServerTurn } from './sync.ts';

/** The server's answer, or the entry that stands for the document until there is one. */
export type SendOutcome<Answer> = { answer: Answer } | { entry: OutboxEntry; earlier: boolean };

/**
 * Sends a new document, which is in the outbox before it leaves. It goes from there when the screen has told of the
 * answer (`noteToldOf`) or the server refuses it. Whatever else happens, a reload as well, it is sent again from there.
 * An id that went out before keeps what it went out with: the answer is then that `earlier` entry.
 */
export async function sendFromOutbox<Answer>(
  document: NewEntry,
  post: () => Promise<Answer>,
): Promise<SendOutcome<Answer>> {
  const scope = currentScope();
  // A broken store must not stop online billing as well.
  const stored = await addToOutbox({ ...document, mayLackNumber: true }, scope).catch(() => null);
  if (stored && !stored.added) return { entry: stored.entry, earlier: true };
  // No send pass may repeat it meanwhile, or find it after the refusal: the person would be asked for an approval twice.
  return withServerTurn(async () => {
    try {
      return { answer: await post() };
    } catch (error) {
      if (isNetworkError(error)) offlineState.getState().set({ online: false });
      if (stored && isOutcomeUnknown(error)) return { entry: stored.entry, earlier: false };
      // Told of as waiting, since its screen was left and opened again, it has to be seen as refused.
      const withdraw = (entry: OutboxEntry) => (entry.untold ? null : { ...entry, ...refusalOf(error, entry) });
      await changeOutboxEntry(scope, document.id, withdraw).catch(() => undefined);
      throw error;
    }
  });
}
