/*
 * Checks the rules by which the staff form is filled, edited, judged fit to save and turned into a
 * request. The cases share one stored person, asha, and build their forms by laying changes over
 * the form made from her.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import { expect, it } from 'vitest';
import { canSaveStaff, staffFormOf, staffRequestOf, toggleAction, type StaffForm } from './staffForm.ts';

/**
 * The blank form supplies the defaults that a Staff needs; pin is dropped because a stored person
 * carries only hasPin.
 */
const { pin: _pin, ...blank } = staffFormOf(undefined);
const asha: Staff = {
  ...blank,
  id: 'a',
  name: 'Asha',
  phone: null,
  email: 'asha@example.com',
  isOwner: false,
  googleLinked: true,
  hasPin: true,
};
const typed = (changes: Partial<StaffForm>) => ({ ...staffFormOf(asha), ...changes });

it.each<[PermissionAction[], PermissionAction, PermissionAction[]]>([
  [[], 'delete', ['view', 'delete']],
  [['view', 'approve'], 'create', ['view', 'create', 'approve']],
  [['view', 'create', 'edit'], 'edit', ['view', 'create']],
  [['view', 'create', 'edit'], 'view', []],
])('%j with %s toggled is %j', (granted, action, expected) => {
  expect(toggleAction(granted, action)).toEqual(expected);
});

// An expected undefined means that the key is left out and the stored address stays, while null
// clears it.
it.each<[string, Staff | undefined, string | null | undefined]>([
  [' New@Example.com ', asha, 'new@example.com'],
  ['ASHA@example.com', asha, undefined],
  ['', asha, null],
  ['', undefined, undefined],
  ['new@example.com', { ...asha, isOwner: true }, undefined],
])('sends the address %j only as a change', (email, stored, sent) => {
  expect(staffRequestOf(typed({ email }), stored, false).email).toBe(sent);
});

it('sends neither their own rights nor an untouched PIN for people who edit themselves', () => {
  expect(staffRequestOf(typed({ name: ' Asha K ', role: 'MANAGER' }), asha, true)).toEqual({
    name: 'Asha K',
    phone: null,
    incentiveBp: 0,
  });
});

it('cannot be saved with a blank name, half an address or a short PIN', () => {
  // The first form passes because four characters are enough for a PIN and an empty address is
  // allowed.
  const forms = [{ pin: '1234', email: '' }, { name: ' ' }, { email: 'asha@gmail' }, { pin: '123' }].map(typed);
  expect(forms.map(canSaveStaff)).toEqual([true, false, false, false]);
});
