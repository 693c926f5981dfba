import { ApiError } from '#platform/apiError.ts';

/**
 * Fails when a date or time on the screen is half typed, or refused by its `DateField`. The form was told nothing of it,
 * and would save what the field held before. One behind a dialog counts too, as the dialog may only ask to confirm.
 */
export function requireReadDates(): void {
  const fields = document.querySelectorAll<HTMLInputElement>('input:is([type=date], [type=time], [type=month])');
  const unread = [...fields].find(
    (field) => (field.validity.badInput || field.validity.customError) && field.checkVisibility(),
  );
  if (!unread) return;
  unread.focus();
  throw new ApiError('VALIDATION', 0);
}
