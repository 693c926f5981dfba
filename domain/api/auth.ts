/*
 * Types what sign-in answers hold and checks with zod what sign-in requests post. A person's
 * sign-in gives a `userToken`; a shop session then joins a shop and a device, and answers with
 * tokens, staff and the device. Pairing goes another way: the shop code and code of a
 * `PairingCode` are what `pairRequest` takes, and `PairingResult` hands over the device's secret.
 * `pinSignInRequest` then needs that device id and secret beside the staff id and PIN.
 */
import { z } from 'zod';
import type { LanguageCode } from '../languages.ts';
import { DEVICE_KINDS, type DeviceKind, type Role } from '../permissions.ts';
import { id, requiredText } from './fields.ts';
import type { Staff } from './staff.ts';

/**
 * Shared by the review code, the device secret and the refresh token, so a token format longer
 * than 200 characters would fail here before any handler sees it.
 */
const secret = z.string().max(200);

export interface AuthConfig {
  googleClientId: string;
  googleDesktopClientId: string;
  reviewLogin: boolean;
  apps?: { webUrl?: string; windowsUrl?: string } | null;
}

export interface SignedInUser {
  name: string;
  email: string;
  photoUrl?: string | null;
}

/** A person is known, but has not opened a shop yet. */
export interface UserSignIn {
  userToken: string;
  user: SignedInUser;
}

export interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/** A device as it knows itself. */
export interface Device {
  id: string;
  secret: string;
  kind: DeviceKind;
  name: string;
  seriesCode?: string | null;
}

/** A device as the shop lists it. */
export interface ShopDevice extends Omit<Device, 'secret' | 'seriesCode'> {
  seriesCode?: string | null;
  active: boolean;
  lastSeenAt?: string | null;
}

export interface DeviceList {
  devices: ShopDevice[];
  current: string;
}

export interface SessionShop {
  id: string;
  name: string;
  code: string;
  language?: LanguageCode | null;
}

export interface ShopChoice {
  id: string;
  name: string;
  code: string;
  city?: string | null;
  role: Role;
}

export interface StaffSignIn extends TokenPair {
  staff: Staff;
}

export interface ShopSession extends StaffSignIn {
  /** Without `secret` when the device already has one. */
  device: Omit<Device, 'secret'> & { secret?: string };
}

export interface PinHolder {
  id: string;
  name: string;
  role: Role;
  pinLength: number;
}

export interface DeviceStaff {
  shop: SessionShop;
  staff: PinHolder[];
}

export interface PairingResult {
  shop: SessionShop;
  device: Device;
}

export interface PairingCode {
  shopCode: string;
  code: string;
  expiresInMinutes: number;
}

export const reviewSignInRequest = z.object({ code: secret });

/**
 * `id` and `secret` are optional separately, so a parsed request does not prove that both came
 * together.
 */
export const shopSessionRequest = z.object({
  shopId: id,
  device: z.object({
    id: id.optional(),
    secret: secret.optional(),
    kind: z.enum(DEVICE_KINDS),
    name: requiredText(80),
  }),
});
export type ShopSessionRequest = z.infer<typeof shopSessionRequest>;

/**
 * Trimming and upper-casing run before the length check, so "  shop1234" passes as "SHOP1234"
 * although ten characters were sent. `code` is not trimmed, and spaces count towards its six.
 */
export const pairRequest = z.object({ shopCode: z.string().trim().toUpperCase().max(8), code: z.string().max(6) });
export type PairRequest = z.infer<typeof pairRequest>;

/**
 * The PIN stays text so that leading zeros survive: "0042" must not become 42.
 */
export const pinSignInRequest = z.object({ deviceId: id, deviceSecret: secret, staffId: id, pin: z.string().max(64) });
export type PinSignInRequest = z.infer<typeof pinSignInRequest>;

export const refreshRequest = z.object({ refreshToken: secret });

export const pairingCodeRequest = z.object({
  kind: z.enum(DEVICE_KINDS),
  name: requiredText(80),
  billingCounter: z.boolean(),
});
export type PairingCodeRequest = z.infer<typeof pairingCodeRequest>;

/**
 * Accepts only `false`, so this request can switch a device off but not on again.
 */
export const removeDeviceRequest = z.object({ active: z.literal(false) });
