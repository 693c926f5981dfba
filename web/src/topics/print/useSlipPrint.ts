import { useCallback } from 'react';
import { useCurrentShop } from '#platform/shop.ts';
import { showErrorToast } from '#platform/toast.ts';
import type { SlipOptions, SlipShop } from './slip/slipKit.ts';
import { slipPaperAndLanguage, slipShopInfo } from './slipOptions.ts';

type SlipPrinter = (shop: SlipShop, options: SlipOptions) => Promise<unknown>;

/**
 * Runs a print with the current shop and its slip paper and language, and shows a failure as a toast:
 * `runSlipPrint((shop, options) => printMoneyReceipt(receipt, shop, options))`.
 */
export function useSlipPrint(): (printer: SlipPrinter) => Promise<void> {
  const shop = useCurrentShop().data;
  return useCallback(
    async (printer) => {
      try {
        await printer(slipShopInfo(shop), slipPaperAndLanguage(shop?.settings));
      } catch (error) {
        showErrorToast(error);
      }
    },
    [shop],
  );
}
