import { isApiErrorCode } from '#platform/apiError.ts';
import { errorMessageFrom } from '#platform/messages.ts';

/** A cancelled bill has a text of its own here. A pair that has already come back is told in the exchange desk's words. */
export const claimErrorText = (error: unknown): string =>
  errorMessageFrom(isApiErrorCode(error, 'RETURN_QTY_EXCEEDS') ? 'errors_exchange' : 'errors_claims', error);
