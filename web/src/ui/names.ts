import { phoneNumberIn } from '@mirvo/domain/identifiers.ts';
import { comparable, undotted } from '@mirvo/domain/text.ts';

type Names = readonly (string | null | undefined)[];

const plain = (text: string) => phoneNumberIn(text) ?? comparable(text);
const loose = (text: string) => undotted(plain(text));

/** Whether two texts are one name, or one phone number, to a person. */
export const isSameName = (one: string, other: string): boolean => plain(one) === plain(other);

/** A number that is half typed, such as "0484", is looked for as it is written. */
export const isPartOf = (text: string, names: Names): boolean =>
  names.some((name) => name && [loose, comparable].some((form) => form(name).includes(form(text))));

/** The one record that a text names in full. Two of the same name are no choice. */
export function namedIn<Item>(items: readonly Item[], text: string, namesOf: (item: Item) => Names): Item | undefined {
  const named = (form: typeof plain) =>
    items.filter((item) => namesOf(item).some((name) => name && form(name) === form(text)));
  const exact = named(plain);
  const [meant, another] = exact.length > 0 ? exact : named(loose);
  return another ? undefined : meant;
}
