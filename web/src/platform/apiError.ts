/** The failure of any server call. Its text is the message `errors.<code>`, filled from the details. */
export class ApiError extends Error {
  readonly code: string;
  /** The HTTP status, or 0 when no answer came. */
  readonly status: number;
  readonly details: Record<string, unknown> | undefined;

  constructor(code: string, status: number, details?: Record<string, unknown>) {
    super(code);
    this.name = 'ApiError';
    this.code = code;
    this.status = status;
    this.details = details;
  }
}

export function isApiErrorCode<Code extends string>(
  error: unknown,
  ...codes: Code[]
): error is ApiError & { code: Code } {
  return error instanceof ApiError && codes.some((code) => code === error.code);
}

/** The server was out of reach or did not answer in time, so the request may or may not have arrived. */
export const isNetworkError = (error: unknown): boolean => isApiErrorCode(error, 'NETWORK', 'TIMEOUT');

/** Nobody can say whether the request was carried out: no answer came, or only that something broke on the way. */
export const isOutcomeUnknown = (error: unknown): boolean =>
  isNetworkError(error) || (isApiErrorCode(error, 'SERVER_ERROR') && error.status >= 500);
