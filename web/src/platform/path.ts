import { ApiError } from './apiError.ts';

/** Encoding leaves dots alone, and an address resolves "." and ".." even when they are encoded. */
export const isDotSegment = (segment: string): boolean => segment === '.' || segment === '..';

/** Builds a request path in which no value can leave its own segment: path`/repair/${id}/deliver`. */
export function path(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  const segments = values.map(String);
  if (segments.some(isDotSegment)) throw new ApiError('NOT_FOUND', 404);
  return String.raw({ raw: parts }, ...segments.map(encodeURIComponent));
}
