/*
 * Connects the web addresses for schools, their shoes and the pupils' bookings to the functions
 * behind them. Viewing, adding and changing each ask for their own right on customers. Most
 * handlers hand straight over to the school and demand modules; the list of bookings is put
 * together here, because it joins the stored bookings with what is left of each advance.
 */
import {
  bookingListQuery,
  bookingRequest,
  classBookingRequest,
  schoolRequest,
  schoolShoeRequest,
  seasonQuery,
  type SchoolBooking,
} from '@mirvo/domain/api/schools.ts';
import { cancelWithRefundRequest } from '@mirvo/domain/api/specialOrders.ts';
import { del, get, post, put } from '#core/route.ts';
import { advancesLeft } from './orderAdvances.ts';
import { schoolBookings, schools } from './records.ts';
import { schoolDemand, schoolOrderSheet } from './schoolDemand.ts';
import {
  addSchoolShoe,
  bookClass,
  bookPupil,
  cancelBooking,
  deliverBooking,
  listSchools,
  removeSchoolShoe,
  saveSchool,
  schoolView,
} from './schools.ts';

const SEES = ['customers', 'view'] as const;
const ADDS = ['customers', 'create'] as const;
const EDITS = ['customers', 'edit'] as const;

get('/schools', { right: SEES }, ({ shop }) => listSchools(shop));
get('/schools/:id', { right: SEES }, ({ shop, params }) => schoolView(shop, params.id));
// Creating and changing share `saveSchool`: without an id it gets a new school, with one the
// school to change.
post('/schools', { right: ADDS, body: schoolRequest, once: 'contents' }, ({ shop, body }) => ({
  school: saveSchool(shop, body),
}));
put('/schools/:id', { right: EDITS, body: schoolRequest }, ({ shop, params, body }) => ({
  school: saveSchool(shop, body, params.id),
}));

post('/schools/:id/shoes', { right: EDITS, body: schoolShoeRequest, once: 'contents' }, ({ shop, params, body }) =>
  addSchoolShoe(shop, params.id, body),
);
del('/schools/shoes/:shoeId', { right: EDITS }, ({ shop, params }) => removeSchoolShoe(shop, params.shoeId));

// The school is looked up first, and its id then limits the list. Fields kept for internal use,
// such as the customer, are taken out of each row. `advanceLeft` is worked out over everything the
// customer has open, since bills may have spent part of the money: of an advance of 500 with 300
// still held, at most 300 is left. It stays undefined without a customer or an advance, and for
// bookings no longer BOOKED, which `advancesLeft` does not cover.
get(
  '/schools/:id/bookings',
  { right: SEES, query: bookingListQuery },
  ({ shop, params, query: { status, className, season, q } }): SchoolBooking[] =>
    schoolBookings
      .list(shop, {
        where: {
          schoolId: schools.get(shop, params.id).id,
          status: status === 'ALL' ? undefined : status,
          className: className ?? undefined,
          season: { sameText: season ?? undefined },
        },
        search: { text: q ?? undefined, in: ['studentName', 'customerName', 'parentPhone'] },
        newestFirst: true,
      })
      .map(({ schoolId, articleId, date, customerId, customerName, ...booking }) => ({
        ...booking,
        advanceLeft:
          customerId && booking.advance ? advancesLeft(shop, customerId).ofOrders.get(booking.id) : undefined,
      })),
);
post('/schools/:id/bookings', { right: ADDS, body: bookingRequest, once: true }, ({ shop, params, body }) =>
  bookPupil(shop, params.id, body),
);
post(
  '/schools/:id/bookings/class',
  { right: ADDS, body: classBookingRequest, once: true },
  ({ shop, params, body }) => ({ pairs: bookClass(shop, params.id, body) }),
);
post('/schools/bookings/:bookingId/deliver', { right: EDITS }, ({ shop, params }) =>
  deliverBooking(shop, params.bookingId),
);
post('/schools/bookings/:bookingId/cancel', { right: EDITS, body: cancelWithRefundRequest }, ({ shop, params, body }) =>
  cancelBooking(shop, params.bookingId, body),
);

// Leaves out the school, so the plan covers the bookings of all schools; the route below narrows
// the same calculation to one.
get('/schools/season-plan', { right: SEES, query: seasonQuery }, ({ shop, query }) => schoolDemand(shop, query.season));
get('/schools/:id/demand', { right: SEES, query: seasonQuery }, ({ shop, params, query }) =>
  schoolDemand(shop, query.season, schools.get(shop, params.id).id),
);
get(
  '/schools/:id/order-sheet',
  { right: SEES, query: seasonQuery, hide: { cost: ['value'] } },
  ({ shop, params, query }) => schoolOrderSheet(shop, params.id, query.season),
);
