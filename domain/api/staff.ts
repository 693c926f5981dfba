/*
 * Checks changes to staff, their permissions and PINs, and types the staff, login and audit
 * records that are read back. Permissions are validated as one block inside the save request, so
 * they are sent whole or not at all. Login and audit records have no save request here; the audit
 * list is read in pages and can be narrowed by date and person.
 */
import { z } from 'zod';
import {
  DEVICE_KINDS,
  PERMISSION_ACTIONS,
  PERMISSION_MODULES,
  ROLES,
  SPECIAL_RIGHTS,
  type DeviceKind,
  type Role,
  type StaffPermissions,
} from '../permissions.ts';
import {
  basisPoints,
  clockTime,
  id,
  isoDate,
  optionalText,
  orNull,
  paise,
  queryCount,
  requiredText,
} from './fields.ts';
import type { ActivityParams } from './journals.ts';

export interface Staff {
  id: string;
  name: string;
  phone?: string | null;
  email?: string | null;
  role: Role;
  isOwner: boolean;
  active: boolean;
  permissions: StaffPermissions;
  incentiveBp: number;
  googleLinked: boolean;
  hasPin: boolean;
}

export type StaffName = Pick<Staff, 'id' | 'name'>;

/**
 * Modules and special rights may be listed in part, so a reader must cope with a missing key. At
 * least one device kind is required, and the two login times may be null independently.
 */
const permissions = z.object({
  modules: z.partialRecord(z.enum(PERMISSION_MODULES), z.array(z.enum(PERMISSION_ACTIONS))),
  special: z.partialRecord(z.enum(SPECIAL_RIGHTS), z.boolean()),
  maxDiscountPercentBp: orNull(z.int().min(0)),
  maxDiscountAmount: orNull(paise),
  devices: z.array(z.enum(DEVICE_KINDS)).min(1),
  loginFrom: orNull(clockTime),
  loginTo: orNull(clockTime),
});

/** A member left out keeps its stored value; a new person gets the preset of the role. */
export const saveStaffRequest = z.object({
  name: requiredText(80),
  phone: optionalText(15).optional(),
  email: z
    .string()
    .trim()
    .toLowerCase()
    .max(120)
    .regex(/^[^\s@]+@[^\s@]+\.[^\s@]+$/)
    .nullish(),
  role: z.enum(ROLES).optional(),
  permissions: permissions.optional(),
  active: z.boolean().optional(),
  incentiveBp: basisPoints.optional(),
  pin: z.string().optional(),
});
/**
 * This is the parsed side: the email is already trimmed and in lower case, which happens before
 * its pattern is tested. Null and absent stay distinct for it.
 */
export type SaveStaffRequest = z.infer<typeof saveStaffRequest>;

export const setPinRequest = z.object({ pin: z.string(), current: z.string().max(64).optional() });
export type SetPinRequest = z.infer<typeof setPinRequest>;

export interface LoginRecord {
  id: string;
  at: string;
  staffName?: string | null;
  deviceKind?: DeviceKind | null;
  success: boolean;
  reason?: 'BAD_PIN' | 'LOCKED' | 'NO_STAFF' | 'DEVICE_NOT_ALLOWED' | 'OUTSIDE_HOURS' | null;
  suspicious: boolean;
}

export interface AuditEntry {
  id: string;
  at: string;
  staffName?: string | null;
  deviceKind?: DeviceKind | null;
  action: string;
  entity: string;
  summaryCode: string;
  summaryParams: ActivityParams;
  summary: string;
  /**
   * Typed as a bare object because its shape depends on the entity, so narrow it before reading a
   * member.
   */
  before?: object | null;
  after?: object | null;
}

export const auditListQuery = z.object({
  from: isoDate.optional(),
  to: isoDate.optional(),
  staffId: id.optional(),
  page: queryCount(1, 1_000_000),
  pageSize: queryCount(100, 100),
});

export interface AuditList {
  rows: AuditEntry[];
  total: number;
}
