import { parseJson } from './record.ts';

// In a private window, or when the disk is full, even naming the storage can throw.
function safeStorage(area: () => Storage) {
  function get(key: string): string | null {
    try {
      return area().getItem(key);
    } catch {
      return null;
    }
  }

  function attempt(change: () => void): boolean {
    try {
      change();
      return true;
    } catch {
      return false;
    }
  }

  return {
    get,
    /** Null when nothing is stored or the text is damaged. The caller checks the shape. */
    getJson: (key: string): unknown => parseJson(get(key)),
    /** Each of these answers whether it was stored. */
    set: (key: string, text: string) => attempt(() => area().setItem(key, text)),
    setJson: (key: string, value: unknown) => attempt(() => area().setItem(key, JSON.stringify(value))),
    remove: (key: string) => attempt(() => area().removeItem(key)),
    clear: () => attempt(() => area().clear()),
  };
}

/** The page's local storage: survives a restart. Never throws. */
export const deviceStorage = safeStorage(() => localStorage);

/** Calls back whenever another tab or window has changed what the device stores under the key. */
export const onStoredElsewhere = (key: string, onChange: () => void): void =>
  window.addEventListener('storage', (event) => event.key === key && onChange());

/** The page's session storage: lives as long as the browser tab. Never throws. */
export const tabStorage = safeStorage(() => sessionStorage);
