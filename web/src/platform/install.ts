/*
 * Keeps the browser's install prompt in a store until the person asks for it, and works out which
 * way of installing can be offered. The window listeners fill the store, the hook reduces it to
 * one of three answers, and showing the prompt empties it again.
 */
import { create } from 'zustand';
import { isDesktop } from './bridge.ts';
import { isIos, isIosHomeScreenApp, matchesMedia } from './device.ts';

interface InstallPromptEvent extends Event {
  prompt: () => Promise<unknown>;
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
}

declare global {
  interface WindowEventMap {
    beforeinstallprompt: InstallPromptEvent;
  }
}

interface Installation {
  keptPrompt: InstallPromptEvent | null;
  installed: boolean;
}

const useInstallation = create<Installation>(() => ({ keptPrompt: null, installed: false }));

/** Call at start-up: the engine offers its prompt once, often before the first screen is drawn. */
export function watchInstallPrompt(): void {
  window.addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    useInstallation.setState({ keptPrompt: event });
  });
  window.addEventListener('appinstalled', () => useInstallation.setState({ keptPrompt: null, installed: true }));
}

function installState({ keptPrompt, installed }: Installation): 'NONE' | 'PROMPT' | 'IOS' {
  // Being installed is checked before the prompt, so a kept one is not offered inside the
  // installed app.
  if (isDesktop() || installed || matchesMedia('(display-mode: standalone)') || isIosHomeScreenApp()) return 'NONE';
  if (keptPrompt) return 'PROMPT';
  return isIos() ? 'IOS' : 'NONE';
}

export const useInstallState = () => useInstallation(installState);

/** Shows the kept prompt, which can be shown only once. Answers whether the person accepted. */
export async function promptInstall(): Promise<boolean> {
  const { keptPrompt } = useInstallation.getState();
  if (!keptPrompt) return false;
  // Given up before the first await: a second call meanwhile finds null and answers false instead
  // of showing a spent prompt.
  useInstallation.setState({ keptPrompt: null });
  await keptPrompt.prompt();
  const accepted = (await keptPrompt.userChoice).outcome === 'accepted';
  if (accepted) useInstallation.setState({ installed: true });
  return accepted;
}
