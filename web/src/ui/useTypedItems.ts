import { useState } from 'react';
import { isPartOf } from './names.ts';

interface Entry<Item> {
  text: string;
  items: readonly Item[];
}

/**
 * A list that is added to by typing. What stands in the field is in the list already, so that a save takes all that the
 * screen shows; `add` only empties the field for the next. `listed` is the list without it, and `change` replaces that.
 */
export function useTypedItems<Item>({
  value,
  onChange,
}: {
  value: readonly Item[];
  onChange: (items: Item[]) => void;
}) {
  const nothing: Entry<Item> = { text: '', items: [] };
  const [entry, setEntry] = useState(nothing);
  // A form that was filled anew holds either none of the typed items or its own copies of them.
  const { text, items } = entry.items.every((item) => value.includes(item)) ? entry : nothing;
  const listed = value.filter((item) => !items.includes(item));
  return {
    text,
    listed,
    change: (changed: readonly Item[]) => onChange([...changed, ...items]),
    type(typed: string, meant: readonly Item[]) {
      setEntry({ text: typed, items: meant });
      onChange([...listed, ...meant]);
    },
    add: () => setEntry(nothing),
    /** Adds a suggestion that is pressed. "Bl" was on the way to Blue, but "Cherry" stays beside it. */
    press(suggestion: Item, names: readonly string[]) {
      setEntry(nothing);
      onChange([...listed, ...(isPartOf(text, names) ? [] : items), suggestion]);
    },
  };
}
