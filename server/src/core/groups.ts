/** The items that share a key, in the order that each key first comes, with the first of them to name the group. */
export function groupsOf<Item>(items: Iterable<Item>, key: (item: Item) => unknown): [first: Item, all: Item[]][] {
  return [...Map.groupBy(items, key).values()].flatMap((all): [Item, Item[]][] => (all[0] ? [[all[0], all]] : []));
}
