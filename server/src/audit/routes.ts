import { auditListQuery, type AuditList } from '@mirvo/domain/api/staff.ts';
import { auditEntries } from '#core/audit.ts';
import { get } from '#core/route.ts';

get('/audit', { right: ['audit', 'view'], query: auditListQuery }, ({ shop, query }): AuditList => {
  const { from, to, staffId, page, pageSize } = query;
  const where = { date: { from, to }, staffId };
  return auditEntries.page(shop, { where, orderBy: '-at', newestFirst: true, page, limit: pageSize });
});
