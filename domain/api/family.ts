/*
 * Holds the members of a customer's family with their shoe sizes, and the list of children whose
 * size is due for another look. A member is entered through `familyMemberRequest`, with
 * `customerId` added for a new one. `FamilyMember` is the answer, and it adds the history of
 * measurements that the request has no field for.
 */
import { z } from 'zod';
import { MEMBER_GENDERS } from '../crm.ts';
import { ARTICLE_FITS } from '../footwear.ts';
import type { Customer } from './customers.ts';
import { bookDate, id, isoDate, optionalText, orNull, queryFlag, requiredText } from './fields.ts';
import type { MessageSendRequest } from './messages.ts';
import type { Sent } from './sent.ts';

export const familyQuery = z.object({ customerId: id });

/**
 * A field left out does not mean "unchanged", as it does in `updateCustomerRequest`: `isChild`
 * becomes false, and `gender`, `fit` and `dob` become null. A size is trimmed and put in capitals,
 * so " 7c " arrives as "7C", but a blank one is refused.
 */
export const familyMemberRequest = z.object({
  name: requiredText(80),
  relation: optionalText(40),
  gender: orNull(z.enum(MEMBER_GENDERS)),
  fit: orNull(z.enum(ARTICLE_FITS)),
  isChild: z.boolean().default(false),
  ageGroup: z.enum(['CHILD', 'ADULT']).optional(),
  dob: orNull(isoDate),
  notes: optionalText(200),
  /** Either of these notes a measurement: today's unless a date is given, of the present size unless one is given. */
  sizeUk: requiredText(10).toUpperCase().optional(),
  measuredOn: bookDate.optional(),
});
/**
 * What a caller may send, with defaulted fields left out; `FamilyMemberFields` is the same request
 * after parsing, with the defaults filled in.
 */
export type FamilyMemberRequest = z.input<typeof familyMemberRequest>;
export type FamilyMemberFields = z.output<typeof familyMemberRequest>;

export const newFamilyMemberRequest = familyMemberRequest.extend({ customerId: id });

export interface FamilyMember extends Sent<Omit<FamilyMemberFields, 'ageGroup' | 'sizeUk' | 'measuredOn'>> {
  ageGroup?: 'CHILD' | 'ADULT' | null;
  id: string;
  customerId: string;
  ageYears?: number | null;
  sizeUk?: string | null;
  measuredOn?: string | null;
  /** Oldest first. */
  history: { size: string; measuredOn: string; by: string }[];
}

/**
 * Only `all=1` turns it on; `all=true` or no `all` gives false.
 */
export const kidsDueQuery = z.object({ all: queryFlag });

export interface KidsSizeDue extends Pick<FamilyMember, 'name' | 'ageYears' | 'relation' | 'sizeUk'> {
  memberId: string;
  customer: Pick<Customer, 'id' | 'name' | 'phone'>;
  suggestedSize?: string | null;
  /** Since the last pair or measurement. */
  monthsSince: number;
  remindedRecently: boolean;
  lastRemindedOn?: string | null;
  messageParams: MessageSendRequest;
}

export interface KidsDueList {
  rows: KidsSizeDue[];
  reminderMonths: number;
}
