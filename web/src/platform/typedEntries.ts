import { sendAs } from './attempts.ts';
import { sessionStore } from './session.ts';
import { tabStorage } from './storage.ts';

/**
 * What is typed on the screens of one kind waits here until it is saved, while its person looks at other pages or reloads
 * this one. It belongs to that person, and to this tab.
 */
export function typedEntries<Entry extends { id?: string }>(kind: string) {
  const isList = (stored: unknown): stored is Entry[] => Array.isArray(stored);
  const ownKey = () => `mirvo.${kind}.${sessionStore.getState().staff?.id}`;
  function read(key = ownKey()): Entry[] {
    const stored = tabStorage.getJson(key);
    return isList(stored) ? stored : [];
  }
  const change = (changed: (entry: Entry) => Entry | [], key = ownKey()) =>
    tabStorage.setJson(key, read(key).flatMap(changed));

  return {
    ownKey,
    read,
    change,
    write: (entries: readonly Entry[], key = ownKey()) => tabStorage.setJson(key, entries),
    /** The answer may come after the page was left, and with somebody else at the counter. */
    async save<Saved>(id: string, post: (id: string) => Promise<Saved>): Promise<Saved> {
      const key = ownKey();
      const saved = await sendAs(id, () => post(id));
      change((entry) => (entry.id === id ? [] : entry), key);
      return saved;
    },
  };
}
