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

type SignInTerms = Pick<StaffPermissions, 'loginFrom' | 'loginTo'>;

const minutesOf = (time: string) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3, 5));
const DAY = 24 * 60;

/** Hours whose start is later than their end run through midnight. */
function isWithinHours({ loginFrom: from, loginTo: to }: SignInTerms, held: SignInTerms): boolean {
  if (!held.loginFrom || !held.loginTo) return true;
  if (!from || !to) return false;
  const start = minutesOf(held.loginFrom);
  const sinceStart = (time: string) => (minutesOf(time) - start + DAY) % DAY;
  return sinceStart(from) <= sinceStart(to) && sinceStart(to) <= sinceStart(held.loginTo);
}

/** What `wanted` holds beyond `held`: rights, higher caps on discounts, and other devices and hours to sign in. */
export function rightsBeyond(held: StaffPermissions, wanted: StaffPermissions): string[] {
  return [
    ...PERMISSION_MODULES.flatMap((module) =>
      PERMISSION_ACTIONS.filter(
        (action) => hasModuleRight(wanted, module, action) && !hasModuleRight(held, module, action),
      ).map((action) => `${module}:${action}`),
    ),
    ...SPECIAL_RIGHTS.filter((right) => hasSpecialRight(wanted, right) && !hasSpecialRight(held, right)),
    ...(['maxDiscountPercentBp', 'maxDiscountAmount'] as const).filter((cap) => isHigher(wanted[cap], held[cap])),
    ...wanted.devices.filter((kind) => !held.devices.includes(kind)),
    ...(isWithinHours(wanted, held) ? [] : ['loginFrom']),
  ];
}
