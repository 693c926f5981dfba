/*
 * Keeps the schools of a shop, the shoes each one prescribes and the pairs booked for their
 * pupils. A booking starts as BOOKED and ends as DELIVERED or CANCELLED, and both endings first
 * pass through the same check that it is still open. Booking a whole class runs the single booking
 * once for each size, so the same refusals hold for both. Advances are taken and refunded through
 * the order advances, under the booking's id, while the booking keeps the amount. Changes are
 * written to the audit against the school, not against the booking.
 */
import { randomUUID } from 'node:crypto';
import type {
  NewBooking,
  NewClassBooking,
  School,
  SchoolBooking,
  SchoolFields,
  SchoolShoeFields,
  SchoolSummary,
  SchoolView,
} from '@mirvo/domain/api/schools.ts';
import type { CancelWithRefund } from '@mirvo/domain/api/specialOrders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { articles } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { totalOf } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import type { StoredCustomer } from '#customers/records.ts';
import { customerByPhone, findOrCreateCustomer } from '#customers/saveCustomer.ts';
import { refundOrderAdvance, takeOrderAdvance } from './orderAdvances.ts';
import { schoolBookings, schools, schoolShoes, type StoredBooking, type StoredSchool } from './records.ts';

const about = (schoolId: string) => ({ entity: 'school', entityId: schoolId });

/**
 * Counts pairs, not bookings: two open bookings of 3 pairs each show as 6. Delivered and cancelled
 * ones drop out of the sum.
 */
export function listSchools(shop: ShopContext): SchoolSummary[] {
  return schools.list(shop, { orderBy: 'name' }).map(({ id, name, contactName, phone, active }) => ({
    id,
    name,
    contactName,
    phone,
    active,
    shoes: schoolShoes.count(shop, { where: { schoolId: id } }),
    bookedPairs: schoolBookings.sum(shop, 'qty', { where: { schoolId: id, status: 'BOOKED' } }),
  }));
}

/**
 * Takes the active flag off the stored school. The list sends that flag itself, but a single
 * school is answered without it.
 */
const sentSchool = ({ active, ...school }: StoredSchool): School => school;

export function schoolView(shop: ShopContext, schoolId: string): SchoolView {
  return {
    school: sentSchool(schools.get(shop, schoolId)),
    shoes: schoolShoes.list(shop, { where: { schoolId } }).map(({ schoolId: _, ...shoe }) => {
      // Read from the article at each view, so a changed price or size range shows without
      // touching the school's shoe. An article without photos gives null.
      const { articleNo, name, mrp, photos, sizes } = articles.get(shop, shoe.articleId);
      return { ...shoe, articleNo, name, mrp, photo: photos[0] ?? null, sizes };
    }),
  };
}

/** Changes the school with this id, or adds one. */
export function saveSchool(shop: ShopContext, fields: SchoolFields, id?: string): School {
  // Holds for edits too, so an edit has to send the name even when it stays the same.
  if (!fields.name) throw refusal('SCHOOL_NAME_REQUIRED');
  // The flag comes after the spread, so a new school starts active whatever the fields hold.
  const school = id ? schools.update(shop, id, fields) : schools.add(shop, { ...fields, active: true });
  audit(shop, id ? 'SCHOOL_EDIT' : 'SCHOOL_CREATE', { name: school.name }, about(school.id));
  return sentSchool(school);
}

export function addSchoolShoe(shop: ShopContext, schoolId: string, fields: SchoolShoeFields) {
  const { name } = schools.get(shop, schoolId);
  const { articleId, colour, gender } = fields;
  const { articleNo, colours } = articles.get(shop, articleId);
  if (!colours.some((made) => made.name === colour)) throw refusal('COLOUR_INVALID', { colour });
  // All the sent fields must match for a shoe to count as a duplicate. The same article in a
  // second colour, or for another gender, is a shoe of its own.
  if (schoolShoes.first(shop, { where: { schoolId, ...fields } })) throw refusal('SCHOOL_SHOE_EXISTS');
  audit(shop, 'SCHOOL_SHOE_ADD', { name, articleNo, colour, gender }, about(schoolId));
  return schoolShoes.add(shop, { ...fields, schoolId });
}

export function removeSchoolShoe(shop: ShopContext, id: string): void {
  const { schoolId, colour, gender } = schoolShoes.get(shop, id);
  // Only open bookings hold a shoe back. Closed ones carry their own copy of the article and
  // colour, which bookPupil wrote.
  const bookings = schoolBookings.count(shop, { where: { schoolShoeId: id, status: 'BOOKED' } });
  if (bookings > 0) throw refusal('SCHOOL_SHOE_IN_USE', { bookings });
  schoolShoes.remove(shop, id);
  audit(shop, 'SCHOOL_SHOE_REMOVE', { colour, gender }, about(schoolId));
}

/** The parent is put on file only when there is an advance to keep. */
function parentOf(
  shop: ShopContext,
  { advance, parentPhone: phone, studentName }: NewBooking,
): StoredCustomer | undefined {
  // Without an advance the phone is only looked up: a customer already on file is linked to the
  // booking, and an unknown one is not added.
  if (advance.length === 0) return customerByPhone(shop, phone);
  if (!phone || mobileDigits(phone).length < 10) throw refusal('PHONE_REQUIRED');
  return findOrCreateCustomer(shop, { name: studentName ?? phone, phone });
}

export function bookPupil(shop: ShopContext, schoolId: string, request: NewBooking): SchoolBooking {
  const { id, className, size, qty } = request;
  const school = schools.get(shop, schoolId);
  const shoe = schoolShoes.find(shop, request.schoolShoeId);
  // A shoe that is not found and one that belongs to another school get the same refusal, since
  // undefined differs from the school's id as well.
  if (shoe?.schoolId !== schoolId) throw refusal('SCHOOL_SHOE_REQUIRED');
  // A school that lists no classes accepts any class name.
  if (school.classes.length > 0 && !school.classes.includes(className)) throw refusal('SCHOOL_CLASS_UNKNOWN');
  const { articleId, colour } = shoe;
  const { articleNo, sizes } = articles.get(shop, articleId);
  if (!sizes.includes(size)) throw refusal('SIZE_INVALID', { size });

  const parent = parentOf(shop, request);
  const name = request.studentName ?? school.name;
  const source = {
    refType: 'schoolBooking',
    refId: id,
    noteCode: 'SCHOOL_BOOKING_ADVANCE' as const,
    noteParams: { name, className, size },
  };
  // The advance can be taken before the booking is stored because its id comes with the request.
  // No parent means that no advance was sent, so 0 loses nothing.
  const advance = parent ? takeOrderAdvance(shop, source, parent.id, request.advance) : 0;
  audit(shop, 'SCHOOL_BOOKING', { name, className, articleNo, colour, size, qty, advance }, about(schoolId));
  // The fields after the spread must stay there: the request's advance is a list of payments, and
  // the amount taken replaces it.
  return schoolBookings.insert(shop, {
    ...request,
    schoolId,
    articleId,
    colour,
    advance,
    date: shop.today,
    status: 'BOOKED',
    customerId: parent?.id ?? null,
    customerName: parent?.name ?? null,
  });
}

/** One booking without a pupil's name for each size. Answers the pairs booked. */
export function bookClass(shop: ShopContext, schoolId: string, { sizes, ...request }: NewClassBooking): number {
  const order = articles.find(shop, schoolShoes.find(shop, request.schoolShoeId)?.articleId)?.sizes ?? [];
  // Sizes with no pairs are dropped and the rest sorted last size first. For an article in 5, 6, 7
  // the bookings are made as 7, 6, 5, so a list with the newest on top reads 5, 6, 7.
  const wanted = Object.entries(sizes)
    .filter(([, qty]) => qty > 0)
    // The list begins with the newest.
    .toSorted(([a], [b]) => order.indexOf(b) - order.indexOf(a));
  if (wanted.length === 0) throw refusal('BOOKING_EMPTY');
  for (const [size, qty] of wanted)
    bookPupil(shop, schoolId, {
      ...request,
      id: randomUUID(),
      size,
      qty,
      studentName: null,
      parentPhone: null,
      advance: [],
    });
  // Adds up pairs: 4 of size 6 and 10 of size 7 answer 14, though two bookings were made.
  return sumOf(wanted, ([, qty]) => qty);
}

/**
 * Both endings start here, so a booking cancelled once cannot be refunded a second time or
 * delivered afterwards.
 */
function openBooking(shop: ShopContext, id: string): StoredBooking {
  const booking = schoolBookings.get(shop, id);
  if (booking.status !== 'BOOKED') throw refusal('BOOKING_CLOSED');
  return booking;
}

/** Moves neither stock nor money: the bill at the counter does both. */
export function deliverBooking(shop: ShopContext, id: string): SchoolBooking {
  const { schoolId, className, size, qty } = openBooking(shop, id);
  audit(shop, 'SCHOOL_BOOKING_DELIVER', { className, size, qty }, about(schoolId));
  return schoolBookings.update(shop, id, { status: 'DELIVERED' });
}

export function cancelBooking(shop: ShopContext, id: string, { reason, refund }: CancelWithRefund): SchoolBooking {
  const { schoolId, className, size, qty, customerId, advance } = openBooking(shop, id);
  const source = {
    refType: 'schoolBooking',
    refId: id,
    note: reason,
    noteCode: 'SCHOOL_BOOKING_CANCELLED' as const,
    noteParams: { reason },
  };
  // A booking without a customer never took an advance, so any refund asked for it is refused.
  if (customerId) refundOrderAdvance(shop, source, customerId, advance, refund);
  else if (refund.length > 0) throw refusal('REFUND_EXCEEDS_BALANCE');
  audit(shop, 'SCHOOL_BOOKING_CANCEL', { className, size, qty, reason, refund: totalOf(refund) }, about(schoolId));
  return schoolBookings.update(shop, id, { status: 'CANCELLED' });
}
