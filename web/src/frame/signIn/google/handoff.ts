import { useEffect, useState } from 'react';
import { openExternalUrl } from '#platform/links.ts';
import { path } from '#platform/path.ts';
import { apiBaseUrl } from '#platform/serverAddress.ts';
import { randomBytes, toHex } from '#platform/uuid.ts';
import { fetchHandoffResult, keepUser } from '../api.ts';

const POLL_MS = 1_500;
const GIVE_UP_MS = 9 * 60_000;

interface HandoffKey {
  id: string;
  secret: string;
  digest: string;
}

async function makeKey(): Promise<HandoffKey> {
  const secret = toHex(randomBytes(32));
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret));
  return { id: toHex(randomBytes(16)), secret, digest: toHex(new Uint8Array(digest)) };
}

/** Asks for the result until it comes, fails or takes too long. Answers the function that stops it. */
function awaitResult({ id, secret }: HandoffKey, onEnd: (error?: unknown) => void): () => void {
  let stopped = false;

  async function poll() {
    try {
      const answer = await fetchHandoffResult(id, secret);
      if (stopped || 'pending' in answer) return;
      stop();
      keepUser(answer);
    } catch (error) {
      if (!stopped) onEnd(error);
    }
  }
  const pollOnReturn = () => void (document.visibilityState === 'visible' && poll());

  const polling = setInterval(() => void poll(), POLL_MS);
  const deadline = setTimeout(() => onEnd(), GIVE_UP_MS);
  document.addEventListener('visibilitychange', pollOnReturn);

  function stop() {
    stopped = true;
    clearInterval(polling);
    clearTimeout(deadline);
    document.removeEventListener('visibilitychange', pollOnReturn);
  }
  return stop;
}

/**
 * An application on the iOS home screen cannot finish Google's sign-in inside itself. Safari does it with the
 * server, knowing only the digest of a secret, and this page collects the result by showing the secret.
 */
export function useHandoff() {
  // Made beforehand, because Safari opens a window only as the immediate result of a tap.
  const [key, setKey] = useState<HandoffKey | null>(null);
  const [waiting, setWaiting] = useState(false);
  const [error, setError] = useState<unknown>(null);

  useEffect(() => {
    if (!key) makeKey().then(setKey, setError);
  }, [key]);

  useEffect(() => {
    if (!key || !waiting) return;
    return awaitResult(key, (failure) => {
      setError(failure);
      setWaiting(false);
      setKey(null);
    });
  }, [key, waiting]);

  function start() {
    if (!key) return;
    setError(null);
    openExternalUrl(apiBaseUrl() + path`/auth/google/start?id=${key.id}&h=${key.digest}`);
    setWaiting(true);
  }

  return { ready: key !== null, waiting, error, start };
}
