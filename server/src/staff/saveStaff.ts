/*
 * Creates and edits staff while keeping people from giving away, or gaining, more rights than they
 * hold. Both addStaff and editStaff merge the request into a full record, pass it through
 * requireMayGrant and save it with store, then write the audit entry. An edit has further checks
 * on whose record it is, and may end that person's sign-ins.
 */
import { randomUUID } from 'node:crypto';
import type { SaveStaffRequest, Staff } from '@mirvo/domain/api/staff.ts';
import type { Role } from '@mirvo/domain/permissions.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { isWithinHours } from '#core/signInTerms.ts';
import { endSignIns } from '#core/tokens.ts';
import { keepTerms } from '#incentives/earlierTerms.ts';
import { grantable, rightsBeyond } from './holdings.ts';
import { setPin } from './pins.ts';

export function newStaff(name: string, role: Role): Staff {
  return {
    id: randomUUID(),
    name,
    phone: null,
    email: null,
    role,
    isOwner: false,
    active: true,
    permissions: rolePreset(role),
    incentiveBp: 0,
    googleLinked: false,
    hasPin: false,
  };
}

/** Whoever could hand out more than they hold could hand it to themselves, through a second sign-in. */
function requireMayGrant(shop: ShopContext, after: Staff, before?: Staff): void {
  if (shop.staff.isOwner) return;
  // Measured against what may be handed on, which leaves out the right to approve.
  const lacking = rightsBeyond(grantable(shop.staff.permissions), after.permissions);
  // Letting somebody back in grants all that they held.
  const comesBack = !before || (after.active && !before.active);
  // Only what the edit adds counts. If the editor's discount cap is 15%, lowering somebody from
  // 20% to 18% passes although 18% is still above 15%, but raising them from 10% to 18% is
  // refused.
  const given = comesBack ? lacking : rightsBeyond(before.permissions, after.permissions);
  const perm = given.find((right) => lacking.includes(right));
  if (perm) throw refusal('FORBIDDEN', { perm });
}

function store(shop: ShopContext, staff: Staff, pin: string | undefined): Staff {
  if (staff.role === 'OWNER' && !staff.isOwner) throw refusal('FORBIDDEN');
  // Leaves out the person's own record, so saving with an unchanged e-mail is no clash.
  const other = staff.email && staffMembers.first(shop, { where: { email: staff.email, id: { not: staff.id } } });
  if (other) throw refusal('STAFF_EMAIL_TAKEN', { name: other.name });
  staffMembers.put(shop, staff);
  // The record must be stored first, because setPin updates it to say that a PIN exists.
  return pin === undefined ? staff : setPin(shop, staff.id, pin);
}

export function addStaff(shop: ShopContext, { pin, ...fields }: SaveStaffRequest): Staff {
  // The role's preset is the starting point, and fields sent in the request replace it.
  const added = withChanges(newStaff(fields.name, fields.role ?? 'SALESMAN'), fields);
  requireMayGrant(shop, added);
  const staff = store(shop, added, pin);
  audit(shop, 'STAFF_CREATE', { name: staff.name, role: staff.role }, { entityId: staff.id, after: staff });
  return staff;
}

const hoursOf = ({ permissions: { loginFrom, loginTo } }: Staff) => `${loginFrom}-${loginTo}`;

export function editStaff(shop: ShopContext, id: string, { pin, ...fields }: SaveStaffRequest): Staff {
  const before = staffMembers.get(shop, id);
  const isSelf = id === shop.staff.id;
  const edited = withChanges(before, fields);
  const keys = changedKeys(before, edited);
  // Whoever sets a person's PIN or e-mail can sign in as that person.
  const holdsMore = before.isOwner || rightsBeyond(grantable(shop.staff.permissions), before.permissions).length > 0;
  // Changing other details of such a person stays possible.
  if (holdsMore && !isSelf && !shop.staff.isOwner && (pin !== undefined || keys.includes('email')))
    throw refusal('FORBIDDEN');
  const changesRights = keys.some((key) => ['role', 'permissions', 'active'].includes(key));
  // Nobody changes their own role, permissions or active state, and nobody changes the owner's,
  // not even the owner.
  if (changesRights && (before.isOwner || isSelf)) throw refusal('FORBIDDEN');
  if (before.isOwner && keys.includes('email')) throw refusal('FORBIDDEN');
  requireMayGrant(shop, edited, before);

  // The Google link belongs to the old e-mail, so a new address drops it.
  const after = store(shop, { ...edited, googleLinked: before.googleLinked && !keys.includes('email') }, pin);
  if (keys.includes('incentiveBp')) keepTerms(shop, id, { incentiveBp: before.incentiveBp }, shop.today);
  // New hours end the sign-ins only if the present moment falls outside them.
  const isSentHome = hoursOf(after) !== hoursOf(before) && !isWithinHours(after, new Date(shop.now));
  if (isSentHome || (before.googleLinked && !after.googleLinked)) endSignIns(shop, id);
  if (changesRights) shop.emit('shop.updated');
  const params = { name: after.name, keys, pinReset: pin !== undefined };
  audit(shop, changesRights ? 'PERMISSION_CHANGE' : 'STAFF_EDIT', params, {
    entity: 'staff',
    entityId: id,
    before,
    after,
  });
  return after;
}
