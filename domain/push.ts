/**
 * The type and the runtime check both draw on this list, so they cannot differ.
 */
export const PUSH_TOPICS = [
  'APPROVAL',
  'BIG_SALE',
  'BILL_CANCELLED',
  'LOGIN_OUTSIDE_HOURS',
  'DAY_CLOSE',
  'SECURITY',
] as const;
export type PushTopic = (typeof PUSH_TOPICS)[number];

export function isPushTopic(text: string): text is PushTopic {
  return PUSH_TOPICS.some((topic) => topic === text);
}
