import type { Device, DeviceStaff } from '@mirvo/domain/api/auth.ts';
import { apiGet } from './http.ts';

/** Who can sign in on a device, by its own credentials. Fails with `DEVICE_INVALID` once its shop has removed it. */
export const fetchDeviceStaff = ({ id, secret }: Device) =>
  apiGet<DeviceStaff>('/auth/device-staff', undefined, { headers: { 'x-device-id': id, 'x-device-secret': secret } });
