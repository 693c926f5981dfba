/*
 * Keeps the family members of a customer with the shoe sizes they wear, and works out which
 * children may have outgrown theirs. Adding and editing both go through `store`, which appends
 * measurements to `history` and takes the stored size from its last entry. Reads then set that
 * size against the last pair on the member's bills, so a purchase shows up without the stored
 * record being changed. `kidsDue` counts the months since the later of the two, and
 * `markKidReminded` writes the date that keeps a child off that list for a while.
 */
import { randomUUID } from 'node:crypto';
import type { FamilyMember, FamilyMemberFields, KidsSizeDue } from '@mirvo/domain/api/family.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { invoiceLines, type StoredInvoiceLine } from '#sales/records.ts';
import { familyMembers, type StoredFamilyMember } from './records.ts';

const MONTHS_PER_SIZE = 6;
/**
 * Caps the guess: after 30 months a child is put 3 sizes up, not 5.
 */
const MOST_SIZES_GROWN = 3;
const LARGEST_CHILD_SIZE = 13;
const REMINDER_REST_DAYS = 30;

/**
 * Works on the text of YYYY-MM-DD dates, so month and day must be zero-padded. A month counts once
 * its day is reached: from 2024-01-31 to 2024-02-29 is 0 months, as "29" sorts before "31".
 */
function wholeMonthsBetween(from: string, to: string): number {
  const monthOf = (date: string) => Number(date.slice(0, 4)) * 12 + Number(date.slice(5, 7));
  return monthOf(to) - monthOf(from) - (to.slice(8) < from.slice(8) ? 1 : 0);
}

/** A child grows about a size in six months. After the children's 13 (13C) the sizes start again at 1. */
export function grownSize(size: string | null | undefined, months: number): string | null {
  // Takes a number, perhaps with .5, and at most one capital letter. Other text, like a missing
  // size, gives no match and ends as null.
  const [, number, mark = ''] = /^(\d+(?:\.5)?)\s*([A-Z]?)$/.exec(size ?? '') ?? [];
  if (!number) return null;
  const present = Number(number);
  // At least one size is added, even for 0 months. With 12 months "10C" becomes "12C".
  const grown = present + Math.min(MOST_SIZES_GROWN, Math.max(1, Math.floor(months / MONTHS_PER_SIZE)));
  // The run ends below 14, so that 13.5 still belongs to it. With 6 months "13C" reaches 14 and
  // becomes "1", losing its letter, and "13.5" becomes "1.5". A size of 14 or more is not wrapped.
  const outgrowsRun = present < LARGEST_CHILD_SIZE + 1 && grown >= LARGEST_CHILD_SIZE + 1;
  return outgrowsRun ? String(grown - LARGEST_CHILD_SIZE) : `${grown}${mark}`;
}

/** European numbers begin above the others, and the cards tell sizes in the others. */
const LARGEST_UK_SIZE = 15;

type LastPair = StoredInvoiceLine | undefined;

/** Of each member the pair that was bought last. Socks have no size, and a pair that came back did not fit. */
function lastPairs(shop: ShopContext, members: readonly { id: string }[]): Map<string | null, StoredInvoiceLine> {
  if (members.length === 0) return new Map();
  const bought = invoiceLines.list(shop, {
    where: { familyMemberId: { in: members.map(({ id }) => id) }, status: 'ACTIVE' },
    orderBy: 'date',
  });
  // A size that is not a number parses to NaN and fails the comparison. A line of 2 pairs with 1
  // returned still counts, as one pair was kept.
  const worn = bought.filter(({ size, qty, returnedQty }) => parseFloat(size) > 0 && returnedQty < qty);
  // A Map keeps the last entry of a repeated key, so it is the order by date that makes the newest
  // pair win.
  return new Map(worn.map((line) => [line.familyMemberId, line]));
}

/** The size that a member was last known to wear, measured or bought. */
function lastKnownSize({ sizeUk = null, measuredOn = null }: Partial<StoredFamilyMember>, pair: LastPair) {
  // On the same day the measurement wins, because the pair must be strictly later. Without a
  // measurement the empty string sorts before any date. A pair in size 38 is passed over and the
  // measured size stays.
  const isNews = pair && pair.date > (measuredOn ?? '') && parseFloat(pair.size) <= LARGEST_UK_SIZE;
  return isNews ? { sizeUk: pair.size, measuredOn: pair.date } : { sizeUk, measuredOn };
}

function memberView(shop: ShopContext, stored: StoredFamilyMember, pair: LastPair): FamilyMember {
  const { lastRemindedOn, ...member } = stored;
  // Rounds down to full years: born 2019-06-15, a child is 59 months old on 2024-06-14 and so
  // still 4.
  const ageYears = member.dob ? Math.floor(wholeMonthsBetween(member.dob, shop.today) / 12) : null;
  return { ...member, ...lastKnownSize(member, pair), ageYears };
}

export function listFamily(shop: ShopContext, customerId: string): FamilyMember[] {
  const members = familyMembers.list(shop, { where: { customerId } });
  const pairs = lastPairs(shop, members);
  return members.map((member) => memberView(shop, member, pairs.get(member.id)));
}

function store(
  shop: ShopContext,
  member: Omit<StoredFamilyMember, keyof FamilyMemberFields> & Partial<StoredFamilyMember>,
  fields: FamilyMemberFields,
): FamilyMember {
  if (fields.dob && fields.dob > shop.today) throw refusal('DOB_INVALID');
  const pair = lastPairs(shop, [member]).get(member.id);
  // The defaults stand in for undefined, not for null. A request with just a date therefore
  // confirms the last known size, bought or measured, as of that date; one with just a size is
  // dated today.
  const { sizeUk: size = lastKnownSize(member, pair).sizeUk, measuredOn = shop.today } = fields;
  if (measuredOn > shop.today) throw refusal('DATE_IN_FUTURE');
  // An edit that gives neither size nor date, such as a new name, must not add to the history.
  const isMeasured = size && (fields.sizeUk || fields.measuredOn);
  const history = isMeasured ? [...member.history, { size, measuredOn, by: shop.staff.name }] : member.history;
  const latest = history.at(-1);
  // Spread after `fields` below, so that the stored size and date follow the last history entry
  // and not the request.
  const present = { sizeUk: latest?.size ?? null, measuredOn: latest?.measuredOn ?? null };
  return memberView(shop, familyMembers.put(shop, { ...member, ...fields, ...present, history }), pair);
}

export function addFamilyMember(shop: ShopContext, customerId: string, fields: FamilyMemberFields): FamilyMember {
  customers.get(shop, customerId);
  const member = store(shop, { id: randomUUID(), customerId, history: [], lastRemindedOn: null }, fields);
  const { name, relation, sizeUk } = member;
  audit(shop, 'FAMILY_MEMBER_ADD', { name, relation, sizeUk }, { entity: 'customer', entityId: customerId });
  return member;
}

export function editFamilyMember(shop: ShopContext, id: string, fields: FamilyMemberFields): FamilyMember {
  const member = store(shop, familyMembers.get(shop, id), fields);
  audit(
    shop,
    'FAMILY_MEMBER_EDIT',
    { name: member.name, sizeUk: member.sizeUk },
    { entity: 'customer', entityId: member.customerId },
  );
  return member;
}

export function deleteFamilyMember(shop: ShopContext, id: string): void {
  // Read before the removal, since the audit entry needs the name and the customer.
  const { name, customerId } = familyMembers.get(shop, id);
  familyMembers.remove(shop, id);
  audit(shop, 'FAMILY_MEMBER_DELETE', { name }, { entity: 'customer', entityId: customerId });
}

function dueRow(shop: ShopContext, child: StoredFamilyMember, pair: LastPair, monthsSince: number): KidsSizeDue {
  const { id: memberId, name, ageYears, relation, sizeUk } = memberView(shop, child, pair);
  const parent = customers.get(shop, child.customerId);
  const { lastRemindedOn } = child;
  return {
    memberId,
    name,
    ageYears,
    relation,
    sizeUk,
    customer: { id: parent.id, name: parent.name, phone: parent.phone },
    suggestedSize: grownSize(sizeUk, monthsSince),
    monthsSince,
    remindedRecently: lastRemindedOn !== null && daysBetween(lastRemindedOn, shop.today) < REMINDER_REST_DAYS,
    lastRemindedOn,
    messageParams: {
      template: 'KIDS_SIZE_CHECK',
      params: { child: name, months: String(monthsSince), size: sizeUk ?? '' },
      refType: 'customer',
      refId: parent.id,
      customerId: parent.id,
    },
  };
}

/** The children whose last pair or measurement is as old as the shop's reminder period, the longest overdue first. */
export function kidsDue(shop: ShopContext, withReminded = false): KidsSizeDue[] {
  const children = familyMembers.list(shop, { where: { isChild: true } });
  const pairs = lastPairs(shop, children);
  return children
    .flatMap((child) => {
      const pair = pairs.get(child.id);
      // Dates in this form sort as text, so the last one is the later of the two, or the empty
      // string when the child has neither.
      const since = [child.measuredOn ?? '', pair?.date ?? ''].toSorted().at(-1);
      const months = since ? wholeMonthsBetween(since, shop.today) : 0;
      return months >= shop.settings.kidsReminderMonths ? dueRow(shop, child, pair, months) : [];
    })
    .filter((row) => withReminded || !row.remindedRecently)
    .toSorted((a, b) => b.monthsSince - a.monthsSince);
}

export function markKidReminded(shop: ShopContext, id: string): void {
  const { name, customerId } = familyMembers.update(shop, id, { lastRemindedOn: shop.today });
  audit(shop, 'KIDS_REMINDER', { name }, { entity: 'customer', entityId: customerId });
}
