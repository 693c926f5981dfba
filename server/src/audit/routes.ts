import { auditListQuery, type AuditList } from '@mirvo/domain/api/staff.ts';
import { auditEntries } from '#core/audit.ts';
import { get } from '#core/route.ts';

/** The costs and wages that stand in the records of materials, bills of materials, karigars and imports. */
const hide = { cost: ['avgCost', 'stockValue', 'labour', 'overheadPaise', 'rates'], totals: ['stockValue'] };

get('/audit', { right: ['audit', 'view'], hide, query: auditListQuery }, ({ shop, query }): AuditList => {
  const { from, to, staffId, page, pageSize } = query;
  const where = { date: { from, to }, staffId };
  const found = auditEntries.page(shop, { where, orderBy: '-at', newestFirst: true, page, limit: pageSize });
  return {
    rows: found.rows.map(({ date: _date, staffId: _staffId, entityId: _entityId, ...entry }) => entry),
    total: found.total,
  };
});
