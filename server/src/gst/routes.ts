/*
 * Registers the GST routes: problems, GSTR-1 and GSTR-3B on screen, and downloads as a
 * spreadsheet, portal JSON and Tally XML. Except for Tally, the handlers pass the shop through
 * `registered` first, which refuses before any figures are worked out.
 */
import { periodQuery } from '@mirvo/domain/api/accounts.ts';
import type { GstProblems, Gstr3bSummary } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { fileAnswer } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import type { Right } from '#core/rights.ts';
import { get } from '#core/route.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { EXPORTS_REPORTS } from '#reports/rights.ts';
import { runReport } from '#reports/runReport.ts';
import { reportSpreadsheet } from '#reports/sheets.ts';
import { gstr1, gstr1Summary } from './gstr1.ts';
import { gstr3b } from './gstr3b.ts';
import { wasRegular } from './outward.ts';
import { portalFile } from './portalFile.ts';
import { gstProblems } from './problems.ts';
import { tallyXml } from './tally.ts';

/**
 * Looking at figures and taking them out of the program are separate rights, and both ask for
 * `seeTotals` besides.
 */
const reading = { right: { all: [['reports', 'view'], 'seeTotals'] } satisfies Right, query: periodQuery };
const exporting = { right: { all: [EXPORTS_REPORTS, 'seeTotals'] } satisfies Right, query: periodQuery };

/**
 * Hands the shop back so that the check can stand inside the call that needs it. It goes by the
 * period asked for, so a shop that has since left the regular scheme still gets the returns of its
 * GST days.
 */
function registered(shop: ShopContext, period: DateRange): ShopContext {
  if (!wasRegular(shop, period)) throw refusal('GST_NOT_REGULAR');
  return shop;
}

get('/gst/problems', reading, ({ shop, query }): GstProblems => ({
  problems: gstProblems(registered(shop, query), query),
}));
get('/gst/gstr1', reading, ({ shop, query }) => gstr1Summary(gstr1(registered(shop, query), query)));
// Of the input credit only the total is sent, and its breakdown is left out.
get('/gst/gstr3b', reading, ({ shop, query }): Gstr3bSummary => {
  const { itc, ...figures } = gstr3b(registered(shop, query), query);
  return { ...figures, itc: { total: itc.total } };
});

get('/gst/gstr1/xlsx', exporting, ({ shop, query }) =>
  reportSpreadsheet(shop, runReport(registered(shop, query), 'gst-register', query), 'gstr1.xlsx'),
);
// The last day of the query becomes the return period in the file, so a query over several months
// is labelled with the last of them.
get('/gst/gstr1/json', exporting, ({ shop, query }) => {
  const body = JSON.stringify(portalFile(gstr1(registered(shop, query), query), shop.profile.gstin, query.to));
  return fileAnswer({ name: 'gstr1.json', type: 'application/json', body });
});

// The vouchers hold what the shop paid for its goods.
get('/gst/tally', { ...exporting, right: { all: [exporting.right, 'seeCost'] } }, ({ shop, query }) =>
  fileAnswer({ name: 'tally.xml', type: 'application/xml; charset=utf-8', body: tallyXml(shop, query) }),
);
