import type { Device, SessionShop, SignedInUser, TokenPair } from '@mirvo/domain/api/auth.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { createStore, useStore } from 'zustand';
import { isDesktop } from './bridge.ts';
import { isRecord } from './record.ts';
import { loadSession, saveSession, watchStoredSession } from './sessionFile.ts';

interface StoredSession {
  device: Device | null;
  shop: SessionShop | null;
  staff: Staff | null;
  tokens: TokenPair | null;
  locked: boolean;
  /** The pairings with the shops that this device was left for another, by the shop's id. Coming back takes them up again. */
  otherShops?: Record<string, Device>;
}

export interface SignInSession extends StoredSession {
  /** Of a Google user who has not yet chosen a shop. Never stored. */
  userToken: string | null;
  user: SignedInUser | null;
}

interface SessionActions {
  setDevice: (device: Device) => void;
  setShop: (shop: SessionShop) => void;
  setSession: (staff: Staff, tokens: TokenPair) => void;
  setTokens: (tokens: TokenPair) => void;
  setUser: (userToken: string | null, user?: SignedInUser | null) => void;
  lock: () => void;
  unlock: () => void;
  /** Signs the staff out; the device stays paired. */
  logout: () => void;
  /** For the way to another shop: the device stays paired with this one. */
  leaveShop: () => void;
  forgetDevice: () => void;
}

const NEW_DEVICE: SignInSession = {
  device: null,
  shop: null,
  staff: null,
  tokens: null,
  locked: false,
  userToken: null,
  user: null,
};

function hasTexts<Shape>(value: unknown, ...fields: (keyof Shape & string)[]): value is Shape {
  return isRecord(value) && fields.every((field) => typeof value[field] === 'string');
}

const arePairings = (value: unknown): value is Record<string, Device> =>
  isRecord(value) && Object.values(value).every((device) => hasTexts<Device>(device, 'id', 'secret'));

/** A damaged part counts as missing, which leads to a sign-in screen instead of a crash. */
function restoredSession(): SignInSession {
  const stored = loadSession();
  if (!isRecord(stored)) return NEW_DEVICE;
  const { device, shop, staff, tokens, locked, otherShops } = stored;
  return {
    ...NEW_DEVICE,
    ...(hasTexts<Device>(device, 'id', 'secret') && { device }),
    ...(hasTexts<SessionShop>(shop, 'id', 'name') && { shop }),
    ...(hasTexts<Staff>(staff, 'id', 'name') &&
      hasTexts<TokenPair>(tokens, 'accessToken') && { staff, tokens, locked: Boolean(locked) }),
    ...(arePairings(otherShops) && { otherShops }),
  };
}

function store({ device, shop, staff, tokens, locked, otherShops }: StoredSession): void {
  saveSession(JSON.stringify({ device, shop, staff, tokens, locked, otherShops } satisfies StoredSession));
}

export const sessionStore = createStore<SignInSession & SessionActions>((set, get) => {
  function change(fields: Partial<SignInSession>): void {
    set(fields);
    store(get());
  }

  /**
   * For what also happens unasked, in a window that nobody looks at. All windows keep their session in one place, and by now
   * another person may have signed in there, or this one may have locked it.
   */
  function changeOwn(fields: Partial<StoredSession>): void {
    const person = get().staff?.id;
    set(fields);
    const stored = isDesktop() ? get() : restoredSession();
    if (isDesktop() || stored.staff?.id === person) store({ ...stored, ...fields });
  }

  return {
    ...restoredSession(),
    setDevice: (device) => change({ device }),
    setShop(shop) {
      const { [shop.id]: _, ...otherShops } = get().otherShops ?? {};
      change({ shop, otherShops });
    },
    setSession: (staff, tokens) => change({ staff, tokens, locked: false }),
    setTokens: (tokens) => changeOwn({ tokens }),
    setUser: (userToken, user = null) => set({ userToken, user }),
    lock: () => changeOwn({ locked: true }),
    unlock: () => change({ locked: false }),
    logout: () => changeOwn({ staff: null, tokens: null, locked: false }),
    leaveShop() {
      const { shop, device, otherShops } = get();
      change({ ...NEW_DEVICE, otherShops: { ...otherShops, ...(shop && device && { [shop.id]: device }) } });
    },
    forgetDevice: () => change(NEW_DEVICE),
  };
});

/** One person is signed in on a device: whoever signs out or in does so in all its windows. Each locks for itself. */
export function followOtherWindows(): void {
  watchStoredSession(() => {
    const { device, shop, staff, tokens, locked, otherShops } = restoredSession();
    const now = sessionStore.getState();
    if (staff?.id !== now.staff?.id || device?.id !== now.device?.id)
      sessionStore.setState({ device, shop, staff, tokens, locked, otherShops });
    else if (tokens?.accessToken !== now.tokens?.accessToken) sessionStore.setState({ tokens });
  });
}

export function useSession<Selected>(select: (session: SignInSession & SessionActions) => Selected): Selected {
  return useStore(sessionStore, select);
}
