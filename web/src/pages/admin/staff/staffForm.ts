import type { SaveStaffRequest, Staff } from '@mirvo/domain/api/staff.ts';
import { PERMISSION_ACTIONS, type PermissionAction } from '@mirvo/domain/permissions.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';

export interface StaffForm extends Pick<Staff, 'name' | 'role' | 'active' | 'permissions' | 'incentiveBp'> {
  phone: string;
  email: string;
  /** Empty keeps the stored PIN, which the server never sends. */
  pin: string;
}

export function staffFormOf(staff: Staff | undefined): StaffForm {
  const { name = '', role = 'SALESMAN', active = true, permissions = rolePreset(role), incentiveBp = 0 } = staff ?? {};
  return {
    name,
    role,
    active,
    permissions,
    incentiveBp,
    phone: staff?.phone ?? '',
    email: staff?.email ?? '',
    pin: '',
  };
}

const normalEmail = (typed: string) => typed.trim().toLowerCase();

export const isEmailOk = (typed: string) => /^([^\s@]+@[^\s@]+\.[^\s@]+)?$/.test(normalEmail(typed));

export function canSaveStaff({ name, email, pin }: StaffForm): boolean {
  return name.trim() !== '' && isEmailOk(email) && (pin === '' || pin.length >= 4);
}

/** The address goes only when it has changed, and nobody but the owner sends their own rights. */
export function staffRequestOf(form: StaffForm, stored: Staff | undefined, selfLocked: boolean): SaveStaffRequest {
  const { role, permissions, active, incentiveBp, pin } = form;
  const email = normalEmail(form.email);
  return {
    name: form.name.trim(),
    phone: form.phone || null,
    incentiveBp,
    ...(!selfLocked && { role, permissions, active }),
    ...(pin !== '' && { pin }),
    ...(!stored?.isOwner && email !== (stored?.email ?? '') && { email: email || null }),
  };
}

/** Every action implies View: ticking one grants it, and taking View away takes them all. */
export function toggleAction(granted: readonly PermissionAction[], action: PermissionAction): PermissionAction[] {
  if (!granted.includes(action))
    return PERMISSION_ACTIONS.filter((other) => other === 'view' || other === action || granted.includes(other));
  return action === 'view' ? [] : PERMISSION_ACTIONS.filter((other) => other !== action && granted.includes(other));
}
