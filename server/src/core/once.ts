import { collection } from './collection.ts';
import { refusal } from './refusal.ts';
import { fingerprint } from './secrets.ts';
import type { ShopContext } from './shopContext.ts';

export const postings = collection<{ id: string; contents: string; answer: unknown }>('postings');

/**
 * Runs `book` the first time that an id is seen, and gives the same answer ever after. `mustBeNew` refuses the id then: it
 * is asked for where the same contents may be meant as a second entry.
 */
export function bookOnce(
  shop: ShopContext,
  id: string,
  contents: unknown,
  book: () => unknown,
  mustBeNew = false,
): unknown {
  const earlier = postings.find(shop, id);
  if (!earlier) return postings.insert(shop, { id, contents: fingerprint(contents), answer: book() }).answer;
  if (mustBeNew || earlier.contents !== fingerprint(contents)) throw refusal('ID_CONFLICT');
  return earlier.answer;
}
