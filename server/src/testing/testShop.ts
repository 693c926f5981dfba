import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import type {
  Device,
  PairingCode,
  PairingResult,
  SessionShop,
  ShopSession,
  StaffSignIn,
  TokenPair,
  UserSignIn,
} from '@mirvo/domain/api/auth.ts';
import type { CreateShopRequest, SaveSettingsRequest, Shop } from '@mirvo/domain/api/shop.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import type { DeviceKind, Role, StaffPermissions } from '@mirvo/domain/permissions.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import { apiClient, bearer, failureOf, type ApiClient } from './apiClient.ts';

export const OWNER_PIN = '2580';
export const STAFF_PIN = '1357';

/** What the page keeps of a sign-in; a journey stores it to start signed in. */
export interface StoredSession {
  device: Device;
  shop: SessionShop;
  staff: Staff;
  tokens: TokenPair;
  locked: boolean;
}

/** A person signed in on a device, making calls. */
export interface Actor extends ApiClient {
  staff: Staff;
  session: StoredSession;
}

export interface ShopOptions extends Partial<CreateShopRequest> {
  settings?: SaveSettingsRequest;
}

interface StaffOptions {
  name?: string;
  /** Laid over the role's preset. */
  permissions?: Partial<StaffPermissions>;
  /** The owner's counter unless given. */
  device?: Device;
}

const TEST_SHOP: CreateShopRequest = {
  name: 'Metro Footwear',
  phone: '9876543210',
  state: 'Kerala',
  stateCode: '32',
  gstin: '32ABCDE1234F1Z5',
  language: 'en',
  lines: { retail: true, wholesale: true, production: true, repair: true },
};

export type TestShop = Awaited<ReturnType<typeof openShop>>;

/** Makes a new shop, with every line on, on the server at `url`. Its calls are the owner's, from the counter C1. */
export async function openShop(url: string, reviewCode: string, { settings = {}, ...profile }: ShopOptions = {}) {
  const stranger = apiClient(url);
  const { userToken } = await stranger.post<UserSignIn>('/auth/review', { code: reviewCode });
  const user = apiClient(url, bearer(userToken));
  const { id, name, code } = await user.post<Shop>('/shops', { ...TEST_SHOP, ...profile });
  const opened = await user.post<ShopSession>('/auth/shop-session', {
    shopId: id,
    device: { kind: 'DESKTOP', name: 'Counter' },
  });
  const counter = { secret: '', ...opened.device };

  function actor({ staff, accessToken, refreshToken }: StaffSignIn, device: Device): Actor {
    const session = { device, shop: { id, name, code }, staff, tokens: { accessToken, refreshToken }, locked: false };
    return { ...apiClient(url, bearer(accessToken)), staff, session };
  }

  async function signIn(staffId: string, pin: string, device = counter): Promise<Actor> {
    return actor(
      await stranger.post<StaffSignIn>('/auth/pin', { deviceId: device.id, deviceSecret: device.secret, staffId, pin }),
      device,
    );
  }

  const staff = await actor(opened, counter).post<Staff>('/staff/me/pin', { pin: OWNER_PIN });
  const owner = actor({ ...opened, staff }, counter);
  // All test shops are one owner's, and would each have a prefix of its own.
  await owner.put('/shops/current', { setupStep: 99, invoicePrefix: 'MF' });
  await owner.put('/shops/current/settings', settings);

  return {
    ...owner,
    id,
    url,
    signIn,

    /** Adds a person with `STAFF_PIN` and signs them in. */
    async addStaff(role: Exclude<Role, 'OWNER'>, options: StaffOptions = {}): Promise<Actor> {
      const permissions = { ...rolePreset(role), ...options.permissions };
      const added = await owner.post<Staff>('/staff', {
        name: options.name ?? `Test ${role.toLowerCase()}`,
        role,
        permissions,
        pin: STAFF_PIN,
      });
      return signIn(added.id, STAFF_PIN, options.device);
    },

    async pairDevice(kind: DeviceKind = 'DESKTOP'): Promise<Device> {
      const pairing = await owner.post<PairingCode>('/devices/pairing', {
        kind,
        name: 'Second device',
        billingCounter: kind === 'DESKTOP',
      });
      return (await stranger.post<PairingResult>('/auth/pair', pairing)).device;
    },

    /** Makes a call that needs an approval, has the owner give it, and makes the call again, as the page does. */
    async approved<T>(asker: Actor, call: (api: ApiClient) => Promise<T>): Promise<T> {
      const refused = await failureOf(call(asker));
      if (refused.code !== 'APPROVAL_REQUIRED') throw refused;
      const approval = await asker.post<ApprovalRequest>('/approvals', {
        kind: refused.details.kind,
        summary: 'Test',
        payload: refused.details,
      });
      await owner.post(`/approvals/${approval.id}/decide`, { approve: true });
      return call(apiClient(url, { ...bearer(asker.session.tokens.accessToken), 'X-Approval-Id': approval.id }));
    },
  };
}
