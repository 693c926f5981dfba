import { ApiError } from '#platform/apiError.ts';
import { showErrorToast } from '#platform/toast.ts';

/**
 * What is being saved: the dialog in front, unless that has no fields and only asks to confirm what lies behind it. What
 * takes something away saves nothing of that.
 */
function formInFront(): ParentNode {
  const dialog = [...document.querySelectorAll('[role=dialog]')].findLast((found) => found.checkVisibility());
  return dialog?.querySelector('input, textarea, [data-discards=true]') ? dialog : document;
}

/**
 * Fails when a date or time of the form is half typed, or a field holds what it could not read. The form was told
 * nothing of it, and would save what the field held before.
 */
export function requireReadFields(): void {
  const form = formInFront();
  // A photo that is still going up, or a pair that is being looked up, belongs to what is being saved.
  const awaited = [...form.querySelectorAll<HTMLElement>('[data-awaits]')].find((field) => field.checkVisibility());
  if (awaited) throw new ApiError(awaited.dataset.awaits ?? '', 0);
  const unread = [...form.querySelectorAll('input')].find(
    (field) => (field.validity.badInput || field.dataset.unread) && field.checkVisibility(),
  );
  if (!unread) return;
  // Some say what to do once they are left.
  unread.blur();
  unread.focus();
  throw new ApiError('VALIDATION', 0);
}

/** Whether a step's fields may go from the screen, where no save would look for what they could not read. */
export function mayHideFields(): boolean {
  try {
    requireReadFields();
    return true;
  } catch (error) {
    showErrorToast(error);
    return false;
  }
}
