const failures = new WeakSet<object>();

/** `ErrorAlert` brings the failure of a save into view, but not that of a figure that loads in the background. */
export function markFailedSave(error: unknown): void {
  if (typeof error === 'object' && error !== null) failures.add(error);
}

export const isFailedSave = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && failures.has(error);
