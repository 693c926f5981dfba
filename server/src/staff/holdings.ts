import {
  hasModuleRight,
  hasSpecialRight,
  PERMISSION_ACTIONS,
  PERMISSION_MODULES,
  SPECIAL_RIGHTS,
  type StaffPermissions,
} from '@mirvo/domain/permissions.ts';

/** No cap is the highest one. */
const isHigher = (cap: number | null, than: number | null) => than !== null && (cap === null || cap > than);

/**
 * What somebody may hand on to others. Nobody approves their own requests, so an approver who could make another approver,
 * and sign in as them, would give themselves more than they hold.
 */
export function grantable({ modules, ...rest }: StaffPermissions): StaffPermissions {
  return { ...rest, modules: { ...modules, approvals: modules.approvals?.filter((action) => action !== 'approve') } };
}

/** What `wanted` holds beyond `held`: rights, and caps on discounts that are higher. */
export function rightsBeyond(held: StaffPermissions, wanted: StaffPermissions): string[] {
  return [
    ...PERMISSION_MODULES.flatMap((module) =>
      PERMISSION_ACTIONS.filter(
        (action) => hasModuleRight(wanted, module, action) && !hasModuleRight(held, module, action),
      ).map((action) => `${module}:${action}`),
    ),
    ...SPECIAL_RIGHTS.filter((right) => hasSpecialRight(wanted, right) && !hasSpecialRight(held, right)),
    ...(['maxDiscountPercentBp', 'maxDiscountAmount'] as const).filter((cap) => isHigher(wanted[cap], held[cap])),
  ];
}
