import { withoutMobilePrefix } from '@mirvo/domain/identifiers.ts';

/** What was searched for in vain is most likely the new customer's mobile or name. */
export function startingValues(text: string) {
  return /^[\d+ ]+$/.test(text) ? { initialPhone: withoutMobilePrefix(text) } : { initialName: text };
}
