import { type ComponentType, createElement, lazy, useState } from 'react';
import { ApiError } from './apiError.ts';

/** Asks where the page itself came from. Where it is reached, a script that cannot be had has gone with an older version. */
async function isPageServed(): Promise<boolean> {
  try {
    return (await fetch(document.baseURI, { method: 'HEAD', cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}

/** Fetches a part of the page's script. Without a connection it fails as any request does, and can be called again. */
export async function loadScript<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load();
  } catch {
    if (await isPageServed()) return load();
    throw new ApiError('NETWORK', 0);
  }
}

const failed = new Set<() => void>();

/** Has the parts that could not be fetched try again when they next show. Call it once their failure is on the screen. */
export function forgetFailedScripts(): void {
  for (const forget of failed) forget();
  failed.clear();
}

/** A component whose script is fetched when it first shows, or by `load`. */
export function scriptPart<Props extends object>(fetchPart: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined;
  const load = async () => (loaded ??= await loadScript(fetchPart));
  const startAfresh = () =>
    lazy(async () => {
      try {
        return { default: await load() };
      } catch (error) {
        failed.add(() => (whenLoaded = startAfresh()));
        throw error;
      }
    });
  let whenLoaded = startAfresh();

  // `lazy` suspends even for a script that is here already, and React then keeps the spinner up for 300 ms.
  function Part(props: Props) {
    const [part] = useState(() => loaded ?? whenLoaded);
    return createElement<Props>(part, props);
  }
  return { Part, load };
}
