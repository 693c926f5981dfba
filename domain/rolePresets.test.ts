/*
 * Guards the role presets: who holds the rights that could do harm, and that each call hands out a
 * record of its own.
 */
import { expect, test } from 'vitest';
import { hasModuleRight, hasSpecialRight, ROLES, type StaffPermissions } from './permissions.ts';
import { rolePreset } from './rolePresets.ts';

/**
 * The result follows the order of ROLES, which the expected lists must match.
 */
const rolesThat = (holds: (rights: StaffPermissions) => boolean) => ROLES.filter((role) => holds(rolePreset(role)));

test('the dangerous rights stay with the owner and the manager', () => {
  expect(rolesThat((rights) => hasModuleRight(rights, 'billing', 'delete'))).toEqual(['OWNER']);
  expect(rolesThat((rights) => hasModuleRight(rights, 'settings', 'edit'))).toEqual(['OWNER']);
  expect(rolesThat((rights) => hasSpecialRight(rights, 'manageStaff'))).toEqual(['OWNER']);
  expect(rolesThat((rights) => hasModuleRight(rights, 'approvals', 'approve'))).toEqual(['OWNER', 'MANAGER']);
  expect(rolesThat((rights) => hasSpecialRight(rights, 'seeCost'))).toEqual(['OWNER', 'MANAGER', 'ACCOUNTANT']);
  // A missing record and one without modules or specials must both refuse, without throwing.
  for (const lacking of [null, {}]) {
    expect(hasModuleRight(lacking, 'billing', 'view')).toBe(false);
    expect(hasSpecialRight(lacking, 'seeCost')).toBe(false);
  }
});

test('editing one list of a preset changes no other', () => {
  // Stock and offers come from one grant call with the same actions, so a shared array would show
  // the pushed 'delete' in offers, or in the next preset.
  const edited = rolePreset('SALESMAN');
  edited.modules.stock?.push('delete');
  expect([edited.modules.offers, rolePreset('SALESMAN').modules.stock]).toEqual([['view'], ['view']]);
});
