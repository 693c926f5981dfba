import { promisifyRequest } from 'idb-keyval';
import { isDesktop } from './bridge.ts';
import { randomUuid } from './uuid.ts';

type Release = () => void;

const LEASE_MS = 5000;
/** A busy machine hands on what another window has stored only after a while. */
const LEASE_SETTLE_MS = 150;
/** By then a page that is being reloaded has let go of its locks. */
const RELOAD_MS = 3000;

/**
 * A database serves as the lock: whoever creates it holds the lock while the connection stays open. Nobody else
 * can create it before deleting it, deleting waits for that connection, and a window that dies drops it at once.
 */
async function holdDatabase(name: string): Promise<Release> {
  for (;;) {
    await promisifyRequest(indexedDB.deleteDatabase(name));
    const request = indexedDB.open(name);
    let created = false;
    request.onupgradeneeded = () => (created = true);
    const connection = await promisifyRequest(request);
    if (created) return () => connection.close();
    connection.close();
  }
}

/** The last resort. Local storage has no atomic step, so a claim counts only if it still stands a moment later. */
async function holdLease(name: string): Promise<Release> {
  const me = randomUuid();
  const claim = () => localStorage.setItem(name, `${me} ${Date.now()}`);
  const lease = () => (localStorage.getItem(name) ?? '').split(' ');
  do {
    const age = Math.abs(Date.now() - Number(lease()[1] ?? 0));
    if (!(age < LEASE_MS)) claim();
    await new Promise((resolve) => setTimeout(resolve, LEASE_SETTLE_MS));
  } while (lease()[0] !== me);

  const renewal = setInterval(claim, LEASE_MS / 5);
  return () => {
    clearInterval(renewal);
    if (lease()[0] === me) localStorage.removeItem(name);
  };
}

/** A turn that comes just while the page opens another window is refused by Chromium, with the job not begun. */
function requestWebLock<T>(name: string, job: () => Promise<T>): Promise<T> {
  let begun = false;
  const begin = () => {
    begun = true;
    return job();
  };
  return navigator.locks.request(name, begin).catch((error: unknown) => {
    if (begun) throw error;
    return navigator.locks.request(name, job);
  });
}

/** Runs `job` while no other window of this application runs one under the same name. */
export async function withWindowLock<T>(name: string, job: () => Promise<T>): Promise<T> {
  // The desktop shell never has a second window.
  if (isDesktop()) return job();

  const lockName = `mirvo.lock.${name}`;
  // Web Locks are absent on a plain-http shop address.
  if (navigator.locks) return requestWebLock(lockName, job);

  const release = await holdDatabase(lockName).catch(() => holdLease(lockName));
  try {
    return await job();
  } finally {
    release();
  }
}

/** Without a reference to it, the browser would close a lock's database some day. */
const keptForLife: Release[] = [];

/** Takes a lock for as long as this page lives. Answers false if another window keeps it. */
export async function keepWindowLock(name: string): Promise<boolean> {
  if (isDesktop()) return true;
  const lockName = `mirvo.lock.${name}`;
  const patience = AbortSignal.timeout(RELOAD_MS);
  const tooLate = new Promise<false>((resolve) => patience.addEventListener('abort', () => resolve(false)));
  const held = new Promise<true>((resolve) => {
    const keep = () => {
      resolve(true);
      return new Promise<never>(() => undefined);
    };
    if (navigator.locks) {
      navigator.locks.request(lockName, { signal: patience }, keep).catch(() => undefined);
      return;
    }
    // Where nothing tells the windows apart, each passes for the only one.
    holdDatabase(lockName).then(
      (release) => (patience.aborted ? release() : keptForLife.push(release) && resolve(true)),
      () => resolve(true),
    );
  });
  return Promise.race([held, tooLate]);
}
