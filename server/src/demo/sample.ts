import { addDays } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { addStaff } from '#staff/saveStaff.ts';
import { addArticles } from './articles.ts';
import { openDiary } from './diary.ts';
import { loadedDice } from './dice.ts';
import { addCustomers, addSuppliers } from './people.ts';

/** Before the oldest pair came in. */
const FOUNDED_DAYS_AGO = 240;

export type Sample = ReturnType<typeof openSample>;

/** The people and the goods of the sample shop, and the diary in which its month is planned. */
export function openSample(today: ShopContext) {
  const shop = today.at(addDays(today.today, -FOUNDED_DAYS_AGO));
  const suppliers = addSuppliers(shop);
  return {
    ...openDiary(today),
    ...loadedDice(),
    ...addArticles(shop, suppliers),
    now: today.now,
    suppliers,
    customers: addCustomers(shop),
    // Without a PIN nobody can sign in as one of them.
    salesmen: today.settings.lines.retail
      ? ['Ravi Menon', 'Salma Sheikh'].map((name) => addStaff(shop, { name, role: 'SALESMAN' }))
      : [],
  };
}
