import type {
  AuthConfig,
  Device,
  DeviceStaff,
  PairingResult,
  PairRequest,
  PinSignInRequest,
  ShopChoice,
  ShopSession,
  ShopSessionRequest,
  StaffSignIn,
  UserSignIn,
} from '@mirvo/domain/api/auth.ts';
import type { CreateShopRequest } from '@mirvo/domain/api/shop.ts';
import type { SetPinRequest } from '@mirvo/domain/api/staff.ts';
import type { GoogleAuthCode } from '@mirvo/domain/bridge.ts';
import { queryOptions } from '@tanstack/react-query';
import { isApiErrorCode } from '#platform/apiError.ts';
import { defaultDeviceName, detectDeviceKind } from '#platform/device.ts';
import { apiGet, apiGetAsUser, apiPost, apiPostAsUser } from '#platform/http.ts';
import { fetchDeviceStaff } from '#platform/pairing.ts';
import { sessionStore } from '#platform/session.ts';

// These calls only change the session; the gate then shows whichever screen follows.
const session = () => sessionStore.getState();

/** Asked anew each time a screen opens, and a failure shows at once with its own Retry. */
const UNCACHED = { gcTime: 0, retry: false } as const;

export const authConfigQuery = (server: string) =>
  queryOptions({
    ...UNCACHED,
    queryKey: ['signIn', 'config', server],
    queryFn: () => apiGet<AuthConfig>('/auth/config'),
  });

export const myShopsQuery = queryOptions({
  ...UNCACHED,
  queryKey: ['signIn', 'shops'],
  queryFn: () => apiGetAsUser<ShopChoice[]>('/auth/my-shops'),
});

async function loadDeviceStaff(device: Device): Promise<DeviceStaff> {
  const stillPaired = () => session().device?.id === device.id;
  try {
    const answer = await fetchDeviceStaff(device);
    if (stillPaired()) session().setShop(answer.shop);
    return answer;
  } catch (error) {
    if (stillPaired() && isApiErrorCode(error, 'DEVICE_INVALID')) session().forgetDevice();
    throw error;
  }
}

export const deviceStaffQuery = (device: Device) =>
  queryOptions({ ...UNCACHED, queryKey: ['signIn', 'staff', device.id], queryFn: () => loadDeviceStaff(device) });

export const keepUser = ({ userToken, user }: UserSignIn) => session().setUser(userToken, user);

export async function signInWithReviewCode(code: string): Promise<void> {
  keepUser(await apiPost<UserSignIn>('/auth/review', { code: code.trim() }));
}

export async function signInWithGoogle(proof: GoogleAuthCode | { idToken: string }): Promise<void> {
  keepUser(await apiPost<UserSignIn>('/auth/google', proof));
}

export const fetchHandoffResult = (id: string, secret: string) =>
  apiPost<UserSignIn | { pending: unknown }>('/auth/google/result', { id, secret });

export async function pairDevice(request: PairRequest): Promise<void> {
  const { shop, device } = await apiPost<PairingResult>('/auth/pair', request);
  session().setShop(shop);
  session().setDevice(device);
}

export async function signInWithPin(device: Device, staffId: string, pin: string): Promise<void> {
  const request: PinSignInRequest = { deviceId: device.id, deviceSecret: device.secret, staffId, pin };
  const { staff, accessToken, refreshToken } = await apiPost<StaffSignIn>('/auth/pin', request);
  if (session().device?.id === device.id) session().setSession(staff, { accessToken, refreshToken });
}

export async function openShop({ id, name, code }: ShopChoice): Promise<void> {
  const known = session().otherShops?.[id] ?? session().device;
  const kind = detectDeviceKind();
  const request: ShopSessionRequest = {
    shopId: id,
    device: { id: known?.id, secret: known?.secret, kind, name: defaultDeviceName(kind) },
  };
  const { device, staff, accessToken, refreshToken } = await apiPostAsUser<ShopSession>('/auth/shop-session', request);
  session().setShop({ id, name, code });
  session().setDevice({ ...device, secret: device.secret || (known?.secret ?? '') });
  session().setSession(staff, { accessToken, refreshToken });
  session().setUser(null);
}

export const createShop = (request: CreateShopRequest) => apiPostAsUser<{ id: string }>('/shops', request);

export const setMyPin = (request: SetPinRequest) => apiPost('/staff/me/pin', request);
