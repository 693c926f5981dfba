import type { ClaimBatchView } from '@mirvo/domain/api/claims.ts';
import { printSupplierClaimList } from '#topics/print/printSlips.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { fetchClaimBatch } from '../api.ts';

/** Prints a list that was just made, or an earlier one by its id. */
export function usePrintClaimList(): (list: ClaimBatchView | string) => Promise<void> {
  const runSlipPrint = useSlipPrint();
  return (list) =>
    runSlipPrint(async (shop, { lang }) =>
      printSupplierClaimList(typeof list === 'string' ? await fetchClaimBatch(list) : list, shop, lang),
    );
}
