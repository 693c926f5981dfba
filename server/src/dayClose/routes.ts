/*
 * Connects the day-close requests to the functions that do the work, each with the right it needs.
 * Requests with a query or body name the schema for it, and single days are addressed by their
 * date.
 */
import { dateQuery, periodQuery } from '@mirvo/domain/api/accounts.ts';
import { closeDayRequest, type ClosedDayList, type DayClosePrint } from '@mirvo/domain/api/dayClose.ts';
import { dayCloses } from '#core/dayCloses.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { closeDay, closedDays, dayCloseView, previewDay, reopenDay } from './closeDay.ts';

/**
 * Any one of the three is enough, while reopening a day takes both of its rights.
 */
const seesDays: Right = { any: [['daybook', 'view'], ['daybook', 'create'], 'seeTotals'] };

get('/day-close/preview', { right: seesDays, query: dateQuery }, ({ shop, query }) => previewDay(shop, query.date));
post('/day-close', { right: ['daybook', 'create'], body: closeDayRequest }, ({ shop, body }) => closeDay(shop, body));
post('/day-close/:date/reopen', { right: { all: ['owner', ['daybook', 'edit']] } }, ({ shop, params }) =>
  reopenDay(shop, params.date),
);

// Narrower than `seesDays`: the right to view the day book does not open the list.
get('/day-close', { right: { any: ['owner', 'seeTotals'] }, query: periodQuery }, ({ shop, query }): ClosedDayList => ({
  rows: closedDays(shop, query),
}));
get('/day-close/:date', { right: seesDays }, ({ shop, params }) => dayCloseView(dayCloses.get(shop, params.date)));
get('/day-close/:date/print', { right: seesDays }, ({ shop, params }): DayClosePrint => {
  // Named one by one, so that nothing else of the profile gets into the answer.
  const { name, legalName, address, city, state, phone, gstin } = shop.profile;
  return {
    ...dayCloseView(dayCloses.get(shop, params.date)),
    shop: { name, legalName, address, city, state, phone, gstin },
  };
});
