/*
 * Serves the staff list, the adding and editing of staff, and the change of one's own PIN. The
 * rules on who may grant what are applied by addStaff and editStaff, not here.
 */
import { saveStaffRequest, setPinRequest, type StaffName } from '@mirvo/domain/api/staff.ts';
import { refusePin } from '#auth/logins.ts';
import { audit } from '#core/audit.ts';
import { get, post, put } from '#core/route.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { checkPin, setPin } from './pins.ts';
import { addStaff, editStaff } from './saveStaff.ts';

// Everybody's client asks at start whether its own PIN is set; without the right the list holds only oneself.
get('/staff', { right: 'anyStaff' }, ({ shop }) => (shop.can('staff') ? staffMembers.list(shop) : [shop.staff]));

// Open to all staff, so it gives out just the id and name of active members.
get('/staff/names', { right: 'anyStaff' }, ({ shop }): StaffName[] =>
  staffMembers.list(shop, { where: { active: true }, orderBy: 'name' }).map(({ id, name }) => ({ id, name })),
);

post('/staff', { right: 'manageStaff', body: saveStaffRequest, once: 'contents' }, ({ shop, body }) =>
  addStaff(shop, body),
);

put('/staff/:id', { right: 'manageStaff', body: saveStaffRequest }, ({ shop, params, body }) =>
  editStaff(shop, params.id, body),
);

post('/staff/me/pin', { right: 'anyStaff', body: setPinRequest }, ({ shop, body }) => {
  const { id, name, hasPin } = shop.staff;
  // A first PIN needs no current one. Otherwise a missing one is checked as an empty string and
  // counts as a wrong try.
  const current = hasPin ? checkPin(shop, id, body.current ?? '', shop.server.now()) : 'RIGHT';
  if (current !== 'RIGHT') return refusePin(shop, shop.staff, current);
  audit(shop, 'PIN_CHANGE', { name }, { entity: 'staff', entityId: id });
  return setPin(shop, id, body.pin);
});
