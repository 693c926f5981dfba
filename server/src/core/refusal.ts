import type { ErrorCode } from './errorCodes.ts';

type Status = 400 | 401 | 403 | 404 | 409 | 413 | 429;

/** A 401 makes the client renew its token or sign out, so a wrong PIN must not be one. Any other code is a 409. */
const STATUSES: Partial<Record<ErrorCode, Status>> = {
  VALIDATION: 400,
  BAD_REQUEST: 400,
  UNAUTHORIZED: 401,
  FORBIDDEN: 403,
  APPROVAL_REQUIRED: 403,
  LINE_OFF: 403,
  NOT_FOUND: 404,
  TOO_MANY_REQUESTS: 429,
};

/** A request that the server will not carry out. Thrown in a route, it undoes everything the route wrote. */
export class Refusal extends Error {
  readonly code: ErrorCode;
  readonly details: Record<string, unknown> | undefined;
  readonly status: Status;

  constructor(code: ErrorCode, details?: Record<string, unknown>, status = STATUSES[code] ?? 409) {
    super(code);
    this.code = code;
    this.details = details;
    this.status = status;
  }
}

/** `details` fill the placeholders of the code's text. */
export function refusal(code: ErrorCode, details?: Record<string, unknown>): Refusal {
  return new Refusal(code, details);
}
