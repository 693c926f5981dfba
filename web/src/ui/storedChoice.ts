import { useState } from 'react';
import type { deviceStorage } from '#platform/storage.ts';

/** A choice that is still there when its page has been left and is opened again. Null until one is made. */
export function useStoredChoice(storage: typeof deviceStorage, key: string): [string | null, (choice: string) => void] {
  const [chosen, setChosen] = useState(() => storage.get(key));
  function choose(choice: string) {
    storage.set(key, choice);
    setChosen(choice);
  }
  return [chosen, choose];
}
