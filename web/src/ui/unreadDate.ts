import { ApiError } from '#platform/apiError.ts';

/** What is being saved: the dialog in front, unless that has no fields and only asks to confirm what lies behind it. */
function formInFront(): ParentNode {
  const dialog = [...document.querySelectorAll('[role=dialog]')].findLast((found) => found.checkVisibility());
  return dialog?.querySelector('input, textarea') ? dialog : document;
}

/**
 * Fails when a date or time of the form is half typed, or refused by its `DateField`. The form was told nothing of it,
 * and would save what the field held before.
 */
export function requireReadDates(): void {
  const fields = formInFront().querySelectorAll<HTMLInputElement>('input:is([type=date], [type=time], [type=month])');
  const unread = [...fields].find(
    (field) => (field.validity.badInput || field.validity.customError) && field.checkVisibility(),
  );
  if (!unread) return;
  unread.focus();
  throw new ApiError('VALIDATION', 0);
}
