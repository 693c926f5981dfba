import { ACTIVITY_MONEY_PARAMS } from '@mirvo/domain/activity/paramClasses.ts';
import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import { auditListQuery, type AuditEntry, type AuditList } from '@mirvo/domain/api/staff.ts';
import { auditEntries } from '#core/audit.ts';
import { get } from '#core/route.ts';

/** The costs and wages that stand in the records of materials, bills of materials, karigars and imports. */
const hide = { cost: ['avgCost', 'stockValue', 'labour', 'overheadPaise', 'rates'], totals: ['stockValue'] };

/** Sentences about what the shop pays for its goods and its work. */
const ABOUT_COSTS =
  /^(PURCHASE|CONSIGNMENT|MATERIAL|SUPPLIER|CLAIM_SUPPLIER|SCHEME|KARIGAR|JOB_WORK|IMPORT|PRODUCTION)_/;

function withoutMoney({ summaryCode, summaryParams }: AuditEntry): ActivityParams {
  if (!ABOUT_COSTS.test(summaryCode)) return summaryParams;
  return Object.fromEntries(Object.entries(summaryParams).filter(([name]) => !ACTIVITY_MONEY_PARAMS.has(name)));
}

get('/audit', { right: ['audit', 'view'], hide, query: auditListQuery }, ({ shop, query }): AuditList => {
  const { from, to, staffId, page, pageSize } = query;
  const where = { date: { from, to }, staffId };
  const found = auditEntries.page(shop, { where, orderBy: '-at', newestFirst: true, page, limit: pageSize });
  const seesCost = shop.special('seeCost');
  return {
    rows: found.rows.map(({ date: _date, staffId: _staffId, entityId: _entityId, ...entry }) =>
      seesCost ? entry : { ...entry, summaryParams: withoutMoney(entry) },
    ),
    total: found.total,
  };
});
