import type { DesktopBridge } from '@mirvo/domain/bridge.ts';
import { getDesktopBridge } from './bridge.ts';
import { isRecord, parseJson } from './record.ts';
import { deviceStorage, onStoredElsewhere } from './storage.ts';

const SESSION_KEY = 'mirvo.session.v1';
/** Written while the shell's file cannot be, and so newer than that. */
const PAIRING_KEY = 'mirvo.pairing';
const FIRST_RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 60_000;

/** Counts the saves, so that the late outcome of one never undoes a newer one. */
let latestSave = 0;

/** What a restart needs to ask for a PIN again: the device and its shops, but nobody's sign-in. */
function pairingIn(text: string): string {
  const session = parseJson(text);
  const { device, shop, otherShops } = isRecord(session) ? session : {};
  return JSON.stringify({ device, shop, otherShops });
}

async function saveEncrypted(bridge: DesktopBridge, text: string, save: number, retryMs: number): Promise<void> {
  if (save !== latestSave) return;
  try {
    if (await bridge.session.save(text)) deviceStorage.remove(SESSION_KEY);
    else if (save === latestSave) deviceStorage.set(SESSION_KEY, text);
    if (save === latestSave) deviceStorage.remove(PAIRING_KEY);
  } catch {
    // The shell can encrypt but could not write, which is no reason to keep a person's sign-in in the clear.
    if (save === latestSave) deviceStorage.set(PAIRING_KEY, pairingIn(text));
    setTimeout(() => void saveEncrypted(bridge, text, save, Math.min(retryMs * 2, LONGEST_RETRY_MS)), retryMs);
  }
}

/** Keeps the session in the shell's encrypted file, or in the page's storage where nothing can encrypt it. */
export function saveSession(text: string): void {
  const bridge = getDesktopBridge();
  if (bridge) void saveEncrypted(bridge, text, ++latestSave, FIRST_RETRY_MS);
  else deviceStorage.set(SESSION_KEY, text);
}

/** Calls back whenever another window has stored a session. The desktop has only one window. */
export function watchStoredSession(onChange: () => void): void {
  onStoredElsewhere(SESSION_KEY, onChange);
}

/** The stored session, unchecked; null when there is none or it cannot be read. */
export function loadSession(): unknown {
  const bridge = getDesktopBridge();
  const pairing = bridge && deviceStorage.get(PAIRING_KEY);
  if (pairing) {
    saveSession(pairing);
    return parseJson(pairing);
  }
  try {
    const encrypted = bridge?.session.load();
    if (encrypted) return parseJson(encrypted);
  } catch {
    return null;
  }
  const local = deviceStorage.get(SESSION_KEY);
  // A copy left by a run without encryption moves into the encrypted file.
  if (bridge && local) saveSession(local);
  return parseJson(local);
}
