import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { billPrintLanguage, isThermalPaper } from '@mirvo/domain/print.ts';
import { billPaper } from './printerSettings.ts';
import type { SlipOptions, SlipShop } from './slip/slipKit.ts';

/** Slips print on the counter's roll when the bills do, and otherwise on A5, even where bills print on A4. */
export function slipPaperAndLanguage(
  settings: Pick<ShopSettings, 'invoiceTemplate' | 'invoiceLanguage'> | null | undefined,
): SlipOptions {
  const paper = billPaper(settings);
  return { paper: isThermalPaper(paper) ? paper : 'A5', lang: billPrintLanguage(settings?.invoiceLanguage) };
}

/** The shop at the head of a slip; nameless while it has not loaded. */
export function slipShopInfo(shop: SlipShop | null | undefined): SlipShop {
  return shop ?? { name: '' };
}
