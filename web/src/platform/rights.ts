import type { Staff } from '@mirvo/domain/api/staff.ts';
import {
  hasModuleRight,
  hasSpecialRight,
  type PermissionAction,
  type PermissionModule,
  type SpecialRight,
} from '@mirvo/domain/permissions.ts';
import { useMemo } from 'react';
import { useSession } from './session.ts';

export interface StaffRights {
  can: (module: PermissionModule, action?: PermissionAction) => boolean;
  special: (right: SpecialRight) => boolean;
  /** Being the owner grants nothing by itself: the owner's rights are in the permissions like anyone's. */
  isOwner: boolean;
  staff: Staff | null;
}

function rightsOf(staff: Staff | null): StaffRights {
  return {
    can: (module, action = 'view') => hasModuleRight(staff?.permissions, module, action),
    special: (right) => hasSpecialRight(staff?.permissions, right),
    isOwner: staff?.isOwner === true,
    staff,
  };
}

export function useCurrentStaffRights(): StaffRights {
  const staff = useSession((session) => session.staff);
  return useMemo(() => rightsOf(staff), [staff]);
}
