/*
 * Builds the starting rights of a staff member from the role. Each entry of the table is a
 * function that states only what differs from the defaults, and rolePreset lays its result over
 * them. Since the arrays and objects are made anew on each call, editing one member's rights
 * leaves the presets as they were.
 */
import {
  ACTIONS_ALL,
  ACTIONS_VIEW,
  ACTIONS_VIEW_CREATE,
  ACTIONS_VIEW_CREATE_EDIT,
  DEVICE_KINDS,
  grantAllModules,
  grantAllSpecials,
  type PermissionAction,
  type PermissionModule,
  type Role,
  type StaffPermissions,
} from './permissions.ts';

/**
 * Copies the actions for each module, so that no two modules share an array and the constants are
 * never edited.
 */
function grant(actions: readonly PermissionAction[], ...modules: PermissionModule[]): StaffPermissions['modules'] {
  return Object.fromEntries(modules.map((module) => [module, [...actions]]));
}

/**
 * The Record type makes a new role a compile error until it has an entry here.
 */
const PRESETS: Record<Role, () => Partial<StaffPermissions>> = {
  OWNER: () => ({
    modules: grantAllModules(ACTIONS_ALL),
    special: grantAllSpecials(true),
    maxDiscountPercentBp: null,
    maxDiscountAmount: null,
  }),
  // The order of the spreads matters: full grants come first, then staff, settings and audit are
  // narrowed to viewing, and approvals is replaced. The same goes for the two specials set to
  // false.
  MANAGER: () => ({
    modules: {
      ...grantAllModules(ACTIONS_VIEW_CREATE_EDIT),
      ...grant(ACTIONS_VIEW, 'staff', 'settings', 'audit'),
      approvals: ['view', 'approve'],
    },
    special: { ...grantAllSpecials(true), backupRestore: false, manageStaff: false },
    maxDiscountPercentBp: 5000,
    maxDiscountAmount: null,
  }),
  CASHIER: () => ({
    modules: {
      ...grant(ACTIONS_VIEW_CREATE_EDIT, 'billing', 'estimates', 'customers', 'repair'),
      ...grant(ACTIONS_VIEW_CREATE, 'returns', 'labels', 'wholesale', 'udhaar', 'claims', 'daybook', 'expenses'),
      ...grant(ACTIONS_VIEW, 'stock', 'offers', 'reports'),
    },
    special: { giveDiscount: true },
    maxDiscountPercentBp: 1000,
    maxDiscountAmount: 50_000,
    devices: ['DESKTOP', 'TABLET'],
  }),
  SALESMAN: () => ({
    modules: {
      ...grant(ACTIONS_VIEW_CREATE, 'billing', 'estimates', 'customers', 'claims', 'repair'),
      ...grant(ACTIONS_VIEW, 'stock', 'offers'),
    },
    special: { giveDiscount: true },
    maxDiscountPercentBp: 500,
    maxDiscountAmount: 20_000,
  }),
  // Names no discount limits, so both stay at the default 0.
  STOCK_KEEPER: () => ({
    modules: {
      ...grant(ACTIONS_VIEW_CREATE_EDIT, 'stock', 'labels', 'purchases', 'claims', 'transfers'),
      ...grant(ACTIONS_VIEW, 'production', 'reports'),
    },
    special: { adjustStock: true },
  }),
  ACCOUNTANT: () => ({
    modules: {
      ...grant(ACTIONS_VIEW_CREATE_EDIT, 'purchases', 'udhaar', 'daybook', 'expenses'),
      ...grant(ACTIONS_VIEW, 'billing', 'returns', 'stock', 'wholesale', 'customers', 'reports'),
    },
    special: { seeCost: true, seeTotals: true, export: true },
  }),
};

/** The rights that a member of this role starts with: a fresh record, free to be edited. */
export function rolePreset(role: Role): StaffPermissions {
  // The preset must come last to win. A null counts as a value, so the owner's null limits replace
  // the 0, while a field that is left out keeps its default. Modules and special are replaced
  // whole, not merged.
  return {
    modules: {},
    special: {},
    maxDiscountPercentBp: 0,
    maxDiscountAmount: 0,
    devices: [...DEVICE_KINDS],
    loginFrom: null,
    loginTo: null,
    ...PRESETS[role](),
  };
}
