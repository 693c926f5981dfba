import { useEffect, useEffectEvent } from 'react';

/** A page's shortcuts. It hears a key before the focused control does, so a list that the key closes is still open. */
export function useWindowKeys(onKeyDown: (event: KeyboardEvent) => void): void {
  const hear = useEffectEvent(onKeyDown);
  useEffect(() => {
    const listener = (event: KeyboardEvent) => hear(event);
    window.addEventListener('keydown', listener, { capture: true });
    return () => window.removeEventListener('keydown', listener, { capture: true });
  }, []);
}
