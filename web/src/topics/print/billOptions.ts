/*
 * Gathers what the bill layouts need from a shop's record and settings into one options object,
 * with the paper chosen by the caller.
 */
import type { BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import type { ShopAnswer } from '@mirvo/domain/api/shop.ts';
import { billPrintLanguage, type Paper } from '@mirvo/domain/print.ts';
import { completeShop } from '#platform/completeShop.ts';
import { buildUploadUrl } from '#platform/files.ts';

/** A view's shop may come without its settings. */
export function billPrintOptions(shop: ShopAnswer, paper: Paper): BillPrintOptions {
  const { logoFile, name, legalName, gstin, address, city, state, stateCode, pincode, phone, email, settings } =
    completeShop(shop);
  // `?? null` turns undefined settings into `null` but keeps empty strings. The shop is copied
  // field by field, so its other settings stay out of the options.
  return {
    paper,
    lang: billPrintLanguage(settings.invoiceLanguage),
    logoUrl: buildUploadUrl(logoFile) ?? null,
    upiId: settings.upiId ?? null,
    terms: settings.invoiceTerms ?? null,
    exchangePolicy: settings.exchangePolicyText ?? null,
    composition: settings.gstMode === 'COMPOSITION',
    shop: { name, legalName, gstin, address, city, state, stateCode, pincode, phone, email },
  };
}
