import { formatRupees } from '@mirvo/domain/money.ts';
import { ApiError, isApiErrorCode } from '#platform/apiError.ts';
import { errorMessageFrom } from '#platform/messages.ts';

const inRupees = (amount: unknown) => (typeof amount === 'number' ? formatRupees(amount) : amount);

/**
 * A cancelled bill and too large a refund have texts of their own here. A pair that has already come back is told in the
 * exchange desk's words.
 */
export function claimErrorText(error: unknown): string {
  if (!(error instanceof ApiError)) return errorMessageFrom('errors_claims', error);
  const { code, status, details = {} } = error;
  const amounts = { refund: inRupees(details.refund), given: inRupees(details.given), worth: inRupees(details.worth) };
  const file = isApiErrorCode(error, 'RETURN_QTY_EXCEEDS') ? 'errors_exchange' : 'errors_claims';
  return errorMessageFrom(file, new ApiError(code, status, { ...details, ...amounts }));
}
