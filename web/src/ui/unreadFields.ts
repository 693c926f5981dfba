import { ApiError } from '#platform/apiError.ts';

/** What is being saved: the dialog in front, unless that has no fields and only asks to confirm what lies behind it. */
function formInFront(): ParentNode {
  const dialog = [...document.querySelectorAll('[role=dialog]')].findLast((found) => found.checkVisibility());
  return dialog?.querySelector('input, textarea') ? dialog : document;
}

/**
 * Fails when a date or time of the form is half typed, or a field holds what it could not read. The form was told
 * nothing of it, and would save what the field held before.
 */
export function requireReadFields(): void {
  const unread = [...formInFront().querySelectorAll('input')].find(
    (field) => (field.validity.badInput || field.dataset.unread) && field.checkVisibility(),
  );
  if (!unread) return;
  unread.focus();
  throw new ApiError('VALIDATION', 0);
}
