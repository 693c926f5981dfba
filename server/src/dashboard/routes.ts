/*
 * Serves the dashboard to any staff member, and names the fields that count as cost or as totals.
 */
import { get } from '#core/route.ts';
import { dashboardSummary } from './summary.ts';

const hide = {
  cost: ['profit', 'valueAtCost'],
  totals: [
    'sales',
    'averageBill',
    'returns',
    'netSales',
    'profit',
    'tenders',
    'value',
    'valueAtMrp',
    'valueAtCost',
    'outstanding',
    'difference',
  ],
};

get('/dashboard', { right: 'anyStaff', hide }, ({ shop }) => dashboardSummary(shop));
