import type { Shop, ShopAnswer } from '@mirvo/domain/api/shop.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { PAPERS } from '@mirvo/domain/print.ts';
import { LABEL_SIZE_CODES } from '@mirvo/domain/shopSettings.ts';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What is missing, at any depth, has its usual value. */
function completed(usual: unknown, given: unknown): unknown {
  if (!isRecord(usual)) return given ?? usual;
  const values = isRecord(given) ? given : {};
  return {
    ...values,
    ...Object.fromEntries(Object.entries(usual).map(([key, value]) => [key, completed(value, values[key])])),
  };
}

const BLANK_PROFILE = {
  legalName: null,
  gstin: null,
  pan: null,
  address: null,
  city: null,
  state: null,
  stateCode: null,
  pincode: null,
  phone: null,
  email: null,
  invoicePrefix: '',
  logoFile: null,
  lastDayClosed: null,
  setupStep: 0,
};

const oneOf = <Choice>(known: readonly Choice[], given: Choice) => known.find((choice) => choice === given);

/**
 * A setting that a server leaves out, or a size of paper that this version cannot print, is the one of a new shop. Only
 * the business lines and the limits that it does not name hold nothing back.
 */
export function completeShop(answer: ShopAnswer): Shop {
  const usual = defaultShopSettings();
  const settings = {
    ...usual,
    lines: { retail: true, wholesale: true, production: true, repair: true },
    panThresholdPaise: 0,
    wholesale: { ...usual.wholesale, ewayThresholdPaise: Number.MAX_SAFE_INTEGER },
  };
  const shop = completed({ ...BLANK_PROFILE, settings }, answer) as Shop;
  const { label, invoiceTemplate } = shop.settings;
  return {
    ...shop,
    settings: {
      ...shop.settings,
      label: { ...label, size: oneOf(LABEL_SIZE_CODES, label.size) ?? usual.label.size },
      invoiceTemplate: oneOf(PAPERS, invoiceTemplate) ?? usual.invoiceTemplate,
    },
  };
}
