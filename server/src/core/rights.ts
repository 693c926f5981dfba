import type { Staff } from '@mirvo/domain/api/staff.ts';
import {
  hasModuleRight,
  hasSpecialRight,
  type PermissionAction,
  type PermissionModule,
  type SpecialRight,
} from '@mirvo/domain/permissions.ts';
import { refusal } from './refusal.ts';

/** What a route asks of its caller. `anyStaff` lets in whoever is signed in to the shop. */
export type Right =
  | readonly [PermissionModule, PermissionAction]
  | SpecialRight
  | 'owner'
  | 'anyStaff'
  | { any: readonly Right[] }
  | { all: readonly Right[] };

/** For records that the screens of several modules read. */
export const viewOfAny = (...modules: PermissionModule[]): Right => ({
  any: modules.map((module) => [module, 'view']),
});

export function holdsRight(staff: Staff, right: Right): boolean {
  if (right === 'anyStaff') return true;
  if (right === 'owner') return staff.isOwner;
  if (typeof right === 'string') return hasSpecialRight(staff.permissions, right);
  if ('any' in right) return right.any.some((one) => holdsRight(staff, one));
  if ('all' in right) return right.all.every((one) => holdsRight(staff, one));
  return hasModuleRight(staff.permissions, ...right);
}

/** For a right that depends on what the request holds; the refusal's `perm` reads like "udhaar:create". */
export function requireRight({ staff }: { staff: Staff }, right: Right): void {
  if (holdsRight(staff, right)) return;
  if (typeof right === 'string') throw refusal('FORBIDDEN', { perm: right });
  throw refusal('FORBIDDEN', 'length' in right ? { perm: right.join(':') } : undefined);
}

/** Members of an answer, at any depth, that only those with `seeCost` or `seeTotals` receive. */
export interface HiddenMembers {
  cost?: readonly string[];
  totals?: readonly string[];
}

/** The word behind the price code reads the cost off any tag. */
const COST_MEMBERS = ['cost', 'lastCost', 'typedAway', 'costPerPair', 'landingCost', 'priceCodeWord'];

export function hiddenFrom(staff: Staff, { cost = [], totals = [] }: HiddenMembers = {}): Set<string> {
  return new Set([
    ...(holdsRight(staff, 'seeCost') ? [] : [...COST_MEMBERS, ...cost]),
    ...(holdsRight(staff, 'seeTotals') ? [] : totals),
  ]);
}
