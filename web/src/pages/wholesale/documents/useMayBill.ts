import { useQuery } from '@tanstack/react-query';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';

/**
 * Pairs of an order or a challan are billed without a payment: on credit, or from what the shop holds of the party. Who may not
 * bill on credit can make such a bill only where that pays for a pair at least.
 */
export function useMayBill(customerId: string, rates: readonly number[]): boolean {
  const { create, credit } = useWholesaleRights();
  const asksBalance = create && !credit;
  const { data } = useQuery({ ...wholesaleQueries.outstanding(customerId), enabled: asksBalance });
  const held = data ? data.balances.ADVANCE + data.balances.CREDIT_NOTE : 0;
  return asksBalance ? held >= Math.min(...rates) : create;
}
