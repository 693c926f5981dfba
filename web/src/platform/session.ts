import type { Device, SessionShop, SignedInUser, TokenPair } from '@mirvo/domain/api/auth.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { createStore, useStore } from 'zustand';
import { isRecord } from './record.ts';
import { loadSession, saveSession } from './sessionFile.ts';

interface StoredSession {
  device: Device | null;
  shop: SessionShop | null;
  staff: Staff | null;
  tokens: TokenPair | null;
  locked: boolean;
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

/** A damaged part counts as missing, which leads to a sign-in screen instead of a crash. */
function restoredSession(): SignInSession {
  const stored = loadSession();
  if (!isRecord(stored)) return NEW_DEVICE;
  const { device, shop, staff, tokens, locked } = stored;
  return {
    ...NEW_DEVICE,
    ...(hasTexts<Device>(device, 'id', 'secret') && { device }),
    ...(hasTexts<SessionShop>(shop, 'id', 'name') && { shop }),
    ...(hasTexts<Staff>(staff, 'id', 'name') &&
      hasTexts<TokenPair>(tokens, 'accessToken') && { staff, tokens, locked: Boolean(locked) }),
  };
}

export const sessionStore = createStore<SignInSession & SessionActions>((set, get) => {
  function change(fields: Partial<SignInSession>): void {
    set(fields);
    const { device, shop, staff, tokens, locked } = get();
    saveSession(JSON.stringify({ device, shop, staff, tokens, locked } satisfies StoredSession));
  }

  return {
    ...restoredSession(),
    setDevice: (device) => change({ device }),
    setShop: (shop) => change({ shop }),
    setSession: (staff, tokens) => change({ staff, tokens, locked: false }),
    setTokens: (tokens) => change({ tokens }),
    setUser: (userToken, user = null) => set({ userToken, user }),
    lock: () => change({ locked: true }),
    unlock: () => change({ locked: false }),
    logout: () => change({ staff: null, tokens: null, locked: false }),
    forgetDevice: () => change(NEW_DEVICE),
  };
});

export function useSession<Selected>(select: (session: SignInSession & SessionActions) => Selected): Selected {
  return useStore(sessionStore, select);
}
