import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { comeBackToButton } from '#hands/cursor.ts';
import { isPressingEnter } from '#hands/listen.ts';
import { stopTypist, useTypeAhead } from '#hands/typeAhead.ts';
import { awaitLook } from '#hands/unread.ts';
import { ApiError, isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { leaveAttempts, sendAs } from '#platform/attempts.ts';
import { writeAsChecked } from '#platform/booksState.ts';
import { checkBeforeRepeat } from '#platform/http.ts';
import { useHoldIdempotencyKey } from '#platform/idempotency.ts';
import { t } from '#platform/messages.ts';
import { currentVisit } from '#platform/pageVisit.ts';
import { sessionStore } from '#platform/session.ts';
import { showErrorToast, showToast, type ToastTone } from '#platform/toast.ts';
import { markFailedSave } from './failedSaves.ts';
import { requireReadFields } from './unreadFields.ts';
import { useDoubt } from './useDoubt.ts';
import type { FormSource } from './useForm.ts';

type ToastText = string | readonly [message: string, tone: ToastTone];

export interface PostingOutcome<Result> {
  /** The toast shown on success, also to a person who has left the page meanwhile. */
  success?: ToastText | ((result: Result) => ToastText);
  /** Query key prefixes to load again on success. Whatever changes a record names some. */
  refresh?: readonly QueryKey[];
  /** What the page does next. Not called once the person has left it. */
  onSuccess?: (result: Result) => unknown;
  /** For a module that words its failures itself. */
  errorText?: (error: unknown) => string;
  /** What the form was filled in from: `form.record(…)` or `form.figures(…)`. Nothing is sent when that has changed. */
  source?: FormSource;
}

interface PostingOptions<Result> extends PostingOutcome<Result> {
  /** The screen shows `error` itself (with `ErrorAlert`), so a failure raises no toast while the screen is there. */
  inline?: boolean;
  /**
   * Success closes, leaves, empties or settles the form, which therefore takes no typing meanwhile: what is put right, and
   * its Enter, would show there unsaved.
   */
  endsForm?: boolean;
  /** A refused approval ends quietly, since the person saw it refused, unless this is set. */
  reportRefusal?: boolean;
}

/** The second half of a double click must not enter it again, nor confirm unread what the save has met. */
const DOUBLE_PRESS_MS = 500;
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
async function untilRead(): Promise<void> {
  await pause(DOUBLE_PRESS_MS);
  while (isPressingEnter()) {
    awaitLook();
    await pause(100);
  }
}
/** An answer mostly comes sooner, and then a form that closes by itself is the better news. */
const PATIENCE_MS = 3000;

const staffId = () => sessionStore.getState().staff?.id;
const isLocked = () => sessionStore.getState().locked;

function useHangs(busy: boolean): boolean {
  const [hangs, setHangs] = useState(false);
  useEffect(() => {
    if (!busy) return;
    const timer = setTimeout(() => setHangs(true), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      setHangs(false);
    };
  }, [busy]);
  return hangs;
}

/**
 * One write to the server. `post` gets the input of `run` and the document's idempotency id, which stays the same from
 * the first attempt until the server has said what became of it. `run` never rejects: it answers whether the write went
 * through, and a call made while another is under way does nothing.
 */
export function usePosting<Input = void, Result = unknown>(
  post: (input: Input, id: string) => Result | Promise<Result>,
  options: PostingOptions<Result> = {},
) {
  const { success, refresh, onSuccess, errorText, source, inline, endsForm, reportRefusal } = options;
  const queryClient = useQueryClient();
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<unknown>(null);
  /** Saved after its page was left, so `onSuccess` has not led on from the form. */
  const [savedAway, setSavedAway] = useState(false);
  useTypeAhead(busy && !error && Boolean(endsForm) && 'save');
  // A second press can arrive before the button has been drawn disabled.
  const running = useRef(false);
  const lostAnswer = useRef(false);
  const left = useRef(false);
  const id = useHoldIdempotencyKey();
  const hangs = useHangs(busy);
  const mayLeave = !busy || hangs;
  useEffect(() => {
    if (error && !busy) comeBackToButton();
  }, [error, busy]);

  const doubt = useDoubt(() => {
    if (running.current) leaveAttempts(id.get());
    return running.current;
  });

  async function confirmShown(retrying: boolean): Promise<void> {
    const unchanged = await source?.look(retrying).catch((error: unknown) => {
      throw isOutcomeUnknown(error) && !retrying ? new ApiError('NOT_SENT', 0) : error;
    });
    // After a lost answer, the change may be one's own, as the server has tidied it.
    if (unchanged === false) throw new ApiError(retrying ? 'CHANGED_OR_SAVED' : 'CHANGED_MEANWHILE', 0);
  }

  function loadAgain() {
    for (const queryKey of refresh ?? []) void queryClient.invalidateQueries({ queryKey });
  }

  async function fail(failure: unknown, refusalSeen: boolean): Promise<void> {
    if (isApiErrorCode(failure, 'APPROVAL_CANCELLED') && refusalSeen && !reportRefusal) return;
    const savedEarlier = isApiErrorCode(failure, 'ID_CONFLICT');
    if (savedEarlier) {
      id.reset();
      doubt.note('told');
      // It has moved the figures. They show beside the news, so that the next press need not be stopped for them.
      await source?.look(false).catch(() => undefined);
    } else if (refresh && isOutcomeUnknown(failure)) {
      doubt.note('unsaid');
    } else if (!inline) {
      // What refuses this attempt may be what the last one did, so the page shows that now.
      doubt.settle();
    }

    // Another device has added it, and it cannot be chosen before it is in this one's lists.
    if (isApiErrorCode(failure, 'DUPLICATE')) loadAgain();

    markFailedSave(failure);
    setError(failure);
    if (!inline || doubt.isGone()) showErrorToast(failure, errorText);
    // Behind the lock, nobody reads it, and on another page something else is typed.
    if (!isLocked() && !doubt.isGone()) stopTypist();
    if (savedEarlier || isApiErrorCode(failure, 'CHANGED_MEANWHILE', 'CHANGED_BY_BOTH', 'CHANGED_OR_SAVED'))
      await untilRead();
    // The person may have left meanwhile.
    if (doubt.isGone()) doubt.settle();
  }

  async function run(input: Input): Promise<boolean> {
    if (running.current) return false;
    running.current = true;
    left.current = false;
    setBusy(true);
    setError(null);
    setSavedAway(false);
    const sentBy = staffId();
    const visit = currentVisit();
    const isStillHere = () => currentVisit() === visit && !left.current;
    const isHandedOver = () => staffId() !== undefined && staffId() !== sentBy;
    async function check(): Promise<void> {
      await confirmShown(lostAnswer.current);
      if (isHandedOver()) throw new ApiError('NOT_SENT', 0);
    }
    const stopChecking = source && checkBeforeRepeat(() => confirmShown(false));
    let result: Result;
    try {
      requireReadFields();
      const entry = () => post(input, id.get());
      // What changes nothing can be sent twice.
      const send = refresh ? () => sendAs(id.get(), entry) : entry;
      result = await (source ? writeAsChecked(check, send) : send());
    } catch (failure) {
      lostAnswer.current = isOutcomeUnknown(failure);
      if (!isHandedOver()) await fail(failure, isStillHere() && !isLocked());
      return false;
    } finally {
      stopChecking?.();
      running.current = false;
      setBusy(false);
    }
    lostAnswer.current = false;
    id.reset();
    doubt.drop();
    loadAgain();
    source?.saved();
    if (isHandedOver()) return true;
    const said = typeof success === 'function' ? success(result) : success;
    const [message, tone] = typeof said === 'object' ? said : [said];
    if (message) showToast(message, tone);
    else if (refresh && !isStillHere()) showToast(t('common.saved'));
    if (isStillHere()) onSuccess?.(result);
    else setSavedAway(true);
    return true;
  }

  /** Forgets the last failure, but not its id: what got no answer may stand in the books. */
  const reset = () => setError(null);

  /** The form's own way out. Answers whether it is open: a save that hangs keeps nobody, and tells later how it ended. */
  function leave(): boolean {
    if (!running.current) return true;
    if (!mayLeave) return false;
    left.current = true;
    showToast(t('errors.STILL_SAVING'), 'info');
    return true;
  }

  return { run, busy, error, reset, mayLeave, leave, savedAway };
}
