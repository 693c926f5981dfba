/**
 * Defines the vocabulary of staff rights, presets for granting them and two look-ups that test
 * them. The const arrays feed both the run-time lists and the union types derived from them, so a
 * new module or right widens its type and is picked up by the grantAll helpers. Rights are stored
 * sparsely in StaffPermissions, and whatever is absent there reads as refused.
 */
export const PERMISSION_MODULES = [
  'billing',
  'estimates',
  'returns',
  'stock',
  'labels',
  'purchases',
  'wholesale',
  'customers',
  'udhaar',
  'offers',
  'claims',
  'repair',
  'production',
  'transfers',
  'daybook',
  'expenses',
  'reports',
  'settings',
  'staff',
  'approvals',
  'audit',
] as const;
export type PermissionModule = (typeof PERMISSION_MODULES)[number];

export const PERMISSION_ACTIONS = ['view', 'create', 'edit', 'delete', 'approve'] as const;
export type PermissionAction = (typeof PERMISSION_ACTIONS)[number];

export const SPECIAL_RIGHTS = [
  'giveDiscount',
  'changePrice',
  'sellBelowCost',
  'cancelBill',
  'exchangeAfterWindow',
  'seeCost',
  'seeTotals',
  'export',
  'adjustStock',
  'backupRestore',
  'manageStaff',
] as const;
export type SpecialRight = (typeof SPECIAL_RIGHTS)[number];

export const ROLES = ['OWNER', 'MANAGER', 'CASHIER', 'SALESMAN', 'STOCK_KEEPER', 'ACCOUNTANT'] as const;
export type Role = (typeof ROLES)[number];

export const DEVICE_KINDS = ['DESKTOP', 'TABLET', 'PHONE'] as const;
export type DeviceKind = (typeof DEVICE_KINDS)[number];

export const ACTIONS_ALL: readonly PermissionAction[] = [...PERMISSION_ACTIONS];
export const ACTIONS_VIEW_CREATE_EDIT: readonly PermissionAction[] = ['view', 'create', 'edit'];
export const ACTIONS_VIEW_CREATE: readonly PermissionAction[] = ['view', 'create'];
export const ACTIONS_VIEW: readonly PermissionAction[] = ['view'];

export interface StaffPermissions {
  /**
   * A module that is missing and one with an empty list both allow nothing.
   */
  modules: Partial<Record<PermissionModule, PermissionAction[]>>;
  special: Partial<Record<SpecialRight, boolean>>;
  /** Per bill; null is no limit. A discount above either cap needs an approval. */
  maxDiscountPercentBp: number | null;
  maxDiscountAmount: number | null;
  devices: DeviceKind[];
  /** Sign-in hours in India time; both null is any time. */
  loginFrom: string | null;
  loginTo: string | null;
}

export function grantAllModules(actions: readonly PermissionAction[]): StaffPermissions['modules'] {
  // Each module gets its own copy of the actions, so editing one module's list later changes
  // neither the others nor the shared constant.
  return Object.fromEntries(PERMISSION_MODULES.map((module) => [module, [...actions]]));
}

export function grantAllSpecials(value: boolean): StaffPermissions['special'] {
  // Passing false writes an explicit refusal for each right, which hasSpecialRight reads the same
  // as a missing entry.
  return Object.fromEntries(SPECIAL_RIGHTS.map((right) => [right, value]));
}

/** A plain look-up: no action implies another, and the owner holds every right only through the owner's preset. */
export function hasModuleRight(
  permissions: Partial<StaffPermissions> | null | undefined,
  module: PermissionModule,
  action: PermissionAction,
): boolean {
  // A missing person, record or module ends in false rather than an error.
  return permissions?.modules?.[module]?.includes(action) ?? false;
}

export function hasSpecialRight(
  permissions: Partial<StaffPermissions> | null | undefined,
  right: SpecialRight,
): boolean {
  return permissions?.special?.[right] ?? false;
}
