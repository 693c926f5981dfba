import { BUYING_STEPS } from './buyingSteps.ts';
import { MONEY_STEPS } from './moneySteps.ts';
import { RETURN_STEPS } from './returnSteps.ts';
import { SALE_STEPS } from './saleSteps.ts';
import { SERVICE_STEPS } from './serviceSteps.ts';
import { STOCK_STEPS } from './stockSteps.ts';
import { WORK_STEPS } from './workSteps.ts';
import { ofMoney, type Step } from './world.ts';

/** What people do in a shop. A new kind of step needs nothing but an entry in one of these. */
export const STEPS: Record<string, Step> = {
  ...SALE_STEPS,
  ...MONEY_STEPS,
  ...RETURN_STEPS,
  ...BUYING_STEPS,
  ...STOCK_STEPS,
  ...SERVICE_STEPS,
  ...WORK_STEPS,
  sleep: { weight: 0.5, take: ofMoney((world) => world.sleep()) },
};
