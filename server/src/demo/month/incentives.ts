/*
 * Saves the terms on which salesmen earn extra and pays out what they earned last month. The rules
 * are noted for the day before trading begins, so they are there before the first sale. The target
 * and the payouts wait until today, when the statement can look back on the sales of the month.
 */
import { randomUUID } from 'node:crypto';
import { saveIncentiveRuleRequest, saveIncentiveTargetRequest } from '@mirvo/domain/api/incentives.ts';
import { addDays, monthStartIst } from '@mirvo/domain/dates.ts';
import { payIncentive } from '#incentives/payouts.ts';
import { incentiveStatement } from '#incentives/statement.ts';
import { saveIncentiveRule, saveIncentiveTarget } from '#incentives/terms.ts';
import { MONTH, OPENS } from '../diary.ts';
import type { Sample } from '../sample.ts';

export function planIncentives({ on, article, salesmen }: Sample): void {
  // Fixed values are in paise and percentages in hundredths of a percent, so 100 is 1%.
  const rules = [
    { name: '₹5 a pair', value: 5_00 },
    { name: 'Darbari Oak 1%', scope: 'BRAND', brandId: article('DR-101').brandId, kind: 'PERCENT', value: 100 },
    { name: 'Old stock', scope: 'AGED', agedDays: 90, value: 25_00, stackable: true },
  ];
  for (const rule of rules)
    on(MONTH + 1, OPENS, (shop) => saveIncentiveRule(shop, saveIncentiveRuleRequest.parse(rule)));

  on(0, OPENS, (shop) => {
    const slabs = [
      { basis: 'PAIRS', reach: 200, bonus: 500_00 },
      { basis: 'PAIRS', reach: 300, bonus: 1200_00 },
    ];
    saveIncentiveTarget(shop, saveIncentiveTargetRequest.parse({ month: shop.today.slice(0, 7), slabs }));

    // One day before the first of this month is in the month before, however long that was: in
    // March it gives February.
    const lastMonth = addDays(monthStartIst(shop.today), -1).slice(0, 7);
    for (const { id: staffId } of salesmen) {
      const { from: fromDate, to: toDate, incentive } = incentiveStatement(shop, staffId, lastMonth);
      const payout = { staffId, date: shop.today, fromDate, toDate, amount: incentive };
      // On the 31st the whole trading month falls in the current one, so last month may have
      // earned nothing.
      if (incentive > 0) payIncentive(shop, { id: randomUUID(), mode: 'BANK', ...payout });
    }
  });
}
