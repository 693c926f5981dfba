import { ApiError } from '#platform/apiError.ts';

interface GoogleIdentity {
  initialize: (settings: { client_id: string; callback: (answer: { credential: string }) => void }) => void;
  renderButton: (box: HTMLElement, look: { theme: string; size: string; width: number; text: string }) => void;
}

declare global {
  interface Window {
    google?: { accounts?: { id?: GoogleIdentity } };
  }
}

let loading: Promise<GoogleIdentity> | null = null;

/** Adds Google's identity script to the page once. After a failure the next call tries again. */
export function loadGoogleIdentity(): Promise<GoogleIdentity> {
  const loaded = window.google?.accounts?.id;
  if (loaded) return Promise.resolve(loaded);

  loading ??= new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = 'https://accounts.google.com/gsi/client';
    script.onload = script.onerror = () => {
      const identity = window.google?.accounts?.id;
      if (identity) return resolve(identity);
      loading = null;
      script.remove();
      reject(new ApiError('NETWORK', 0));
    };
    document.head.append(script);
  });
  return loading;
}
