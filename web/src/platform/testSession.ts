/*
 * Fills the shared session store with a cashier and a pair of tokens, without a request to any
 * server, so that code under test finds somebody signed in.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { grantAllModules, grantAllSpecials } from '@mirvo/domain/permissions.ts';
import { sessionStore } from './session.ts';

/** For tests: signs a cashier in, whose tokens are "<name>-access" and "<name>-refresh". */
export function signInAs(name: string): void {
  // The name doubles as the id, so two names make two people, and entries kept by staff id stay
  // apart.
  const staff: Staff = {
    id: name,
    name,
    phone: null,
    email: null,
    role: 'CASHIER',
    isOwner: false,
    active: true,
    incentiveBp: 0,
    googleLinked: false,
    hasPin: true,
    permissions: {
      modules: grantAllModules(['view']),
      special: grantAllSpecials(false),
      maxDiscountPercentBp: null,
      maxDiscountAmount: null,
      devices: ['DESKTOP'],
      loginFrom: null,
      loginTo: null,
    },
  };
  sessionStore.getState().setSession(staff, { accessToken: `${name}-access`, refreshToken: `${name}-refresh` });
}
