import { sumOf } from '@mirvo/domain/gst.ts';
import { useQuery } from '@tanstack/react-query';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { proposedPairs, type PickLine } from './pickGrid.ts';

/**
 * Pairs of an order or a challan are billed without a payment: on credit, or from what the shop holds of the party. Who
 * may not bill on credit can make such a bill only where that covers it.
 */
export function useMayBill(customerId: string, lines: readonly PickLine[]): boolean {
  const { create, credit } = useWholesaleRights();
  const needsAdvance = create && !credit;
  const { data } = useQuery({ ...wholesaleQueries.party(customerId), enabled: needsAdvance });
  const held = data ? data.balances.ADVANCE + data.balances.CREDIT_NOTE : 0;
  return needsAdvance ? held > 0 && held >= sumOf(lines, (line) => proposedPairs(line) * line.rate) : create;
}
