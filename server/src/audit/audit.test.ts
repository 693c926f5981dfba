/*
 * Checks the audit list over HTTP with three entries that a clerk writes out of date order.
 */
import type { AuditList } from '@mirvo/domain/api/staff.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { expect, it } from 'vitest';
import { audit } from '#core/audit.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

it('lists the newest first, by day and person, without costs for those who may not see them', async () => {
  const shop = await server.openShop();
  const clerk = await shop.addStaff('SALESMAN', { permissions: { modules: { audit: ['view'] } } });
  server.inShop(shop, (books) => {
    for (const day of ['2020-01-02', '2020-01-01', '2020-01-03'])
      audit(books.at(day, '00:10', clerk.staff), 'SHOP_EDIT', {}, { after: { mrp: 900, cost: 500, avgCost: 40 } });
  });
  // At 00:10 in India it is still the previous day in UTC, so the days are compared in Indian
  // time.
  const daysOf = async (query: Record<string, string | number>) =>
    (await shop.get<AuditList>('/audit', query)).rows.map(({ at }) => toIstDate(at));

  expect(await daysOf({ from: '2020-01-02', to: '2020-01-03' })).toEqual(['2020-01-03', '2020-01-02']);
  // The 3rd and the 2nd fill page one, which leaves the 1st for page two.
  expect(await daysOf({ staffId: clerk.staff.id, page: 2, pageSize: 2 })).toEqual(['2020-01-01']);
  // Both cost and avgCost drop out for the clerk, and mrp stays.
  expect((await clerk.get<AuditList>('/audit', { to: '2020-01-01' })).rows[0]?.after).toEqual({ mrp: 900 });
});
