/*
 * Converts a family member to form values and back to a request. Nulls become empty strings for
 * the inputs, and blanks become null again on the way out, except for size and date, which are
 * left out when there is nothing new to record.
 */
import type { FamilyMember, FamilyMemberRequest } from '@mirvo/domain/api/family.ts';
import { blankToNull, unlessBlank } from '#ui/typedText.ts';

export interface MemberForm extends Record<'name' | 'relation' | 'dob' | 'sizeUk' | 'notes', string> {
  gender: NonNullable<FamilyMember['gender']> | '';
  fit: NonNullable<FamilyMember['fit']> | '';
  isChild: boolean;
  /** Empty until a date is picked. */
  measuredOn: string;
}

export function memberForm(member?: FamilyMember): MemberForm {
  return {
    name: member?.name ?? '',
    relation: member?.relation ?? '',
    gender: member?.gender ?? '',
    fit: member?.fit ?? '',
    isChild: member?.isChild ?? false,
    dob: member?.dob ?? '',
    sizeUk: member?.sizeUk ?? '',
    measuredOn: '',
    notes: member?.notes ?? '',
  };
}

/**
 * A new member always counts as new, even with no size typed.
 */
export const isNewSize = (form: MemberForm, member?: FamilyMember) =>
  !member || form.sizeUk.trim() !== (member.sizeUk ?? '');

/** A size or a date is sent only when it is news, because either adds a line to the member's history. */
function measurement(form: MemberForm, member?: FamilyMember) {
  const measuredOn = unlessBlank(form.measuredOn);
  if (!isNewSize(form, member)) return { measuredOn };
  // With 9C stored, typing 10C sends the size, plus a date if one was picked. Clearing the size
  // sends neither.
  return form.sizeUk.trim() === '' ? {} : { sizeUk: form.sizeUk.trim(), measuredOn };
}

/**
 * ageGroup is derived from isChild, so the two can't disagree.
 */
export function memberBody(form: MemberForm, member?: FamilyMember): FamilyMemberRequest {
  return {
    name: form.name.trim(),
    relation: form.relation || null,
    gender: form.gender || null,
    fit: form.fit || null,
    dob: form.dob || null,
    isChild: form.isChild,
    ageGroup: form.isChild ? 'CHILD' : 'ADULT',
    notes: blankToNull(form.notes),
    ...measurement(form, member),
  };
}
