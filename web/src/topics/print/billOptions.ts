import type { BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { billPrintLanguage, type Paper } from '@mirvo/domain/print.ts';
import { buildUploadUrl } from '#platform/files.ts';

export function billPrintOptions(shop: Shop, paper: Paper): BillPrintOptions {
  const { name, legalName, gstin, address, city, state, stateCode, pincode, phone, email, settings } = shop;
  return {
    paper,
    lang: billPrintLanguage(settings.invoiceLanguage),
    logoUrl: buildUploadUrl(shop.logoFile) ?? null,
    upiId: settings.upiId ?? null,
    terms: settings.invoiceTerms ?? null,
    exchangePolicy: settings.exchangePolicyText ?? null,
    composition: settings.gstMode === 'COMPOSITION',
    shop: { name, legalName, gstin, address, city, state, stateCode, pincode, phone, email },
  };
}
