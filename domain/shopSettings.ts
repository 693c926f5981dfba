import type { ShopSettings } from './api/shop.ts';
import { DEFAULT_FOOTWEAR_GST_RULES } from './gst.ts';
import { DEFAULT_PRODUCTION_STAGES } from './production.ts';
import { REPAIR_PRESETS } from './repair.ts';

export const BUSINESS_LINES = ['retail', 'wholesale', 'production', 'repair'] as const;
export type BusinessLine = (typeof BUSINESS_LINES)[number];

export const GST_MODES = ['REGULAR', 'COMPOSITION', 'UNREGISTERED'] as const;
export const LABEL_SIZE_CODES = ['50x25', '38x25', '100x50', 'A4_65', 'A4_40'] as const;
export const WHATSAPP_MODES = ['SHARE', 'API'] as const;

export const TALLY_LEDGER_KEYS = [
  'sales',
  'purchase',
  'cgst',
  'sgst',
  'igst',
  'inputCgst',
  'inputSgst',
  'inputIgst',
  'cash',
  'bank',
  'upi',
  'card',
  'cheque',
  'roundOff',
  'walkIn',
  'expenses',
] as const;

/** What a new shop starts with. */
export function defaultShopSettings(): ShopSettings {
  return {
    language: 'en',
    lines: { retail: true, wholesale: false, production: false, repair: false },
    gstMode: 'REGULAR',
    retailPriceInclusive: true,
    footwearGstRules: DEFAULT_FOOTWEAR_GST_RULES.map((rule) => ({ ...rule })),
    roundingStepRupees: 1,
    panThresholdPaise: 2_00_000_00,
    hsnDigits: 4,
    invoiceTemplate: 'A4',
    invoiceLanguage: 'en',
    invoiceTerms: null,
    exchangePolicyText: null,
    upiId: null,
    bankAccounts: [],
    whatsappMode: 'SHARE',
    exchangeDays: 7,
    refundAllowed: true,
    warrantyDays: 90,
    lowStockQty: 2,
    ageBuckets: [60, 90, 180],
    allowNegativeStock: false,
    priceFloor: true,
    defaultMarginBp: 4000,
    costJumpAlertBp: 1000,
    secondsDiscountBp: 3000,
    markdownLadder: [
      { days: 90, percentBp: 1000 },
      { days: 180, percentBp: 2000 },
      { days: 270, percentBp: 3000 },
    ],
    markdownBrokenExtraBp: 1000,
    label: { size: '50x25', up: 1, showMrp: true, showShop: true, showColour: true, priceCode: false },
    priceCodeWord: null,
    loyalty: {
      enabled: false,
      earnPaisePer100: 100,
      redeemPaisePerPoint: 100,
      minRedeemPoints: 100,
      expiryDays: 365,
      referralPoints: 0,
    },
    kidsReminderMonths: 6,
    wholesale: { creditDays: 30, ewayThresholdPaise: 50_000_00, showLastRate: true },
    productionStages: DEFAULT_PRODUCTION_STAGES.map((stage) => ({ ...stage, ratePaise: 0 })),
    repairServices: REPAIR_PRESETS.map((service) => ({ ...service })),
    repairUnclaimedDays: 30,
    expenseHeads: [
      'Rent',
      'Salary',
      'Electricity',
      'Tea & snacks',
      'Transport',
      'Packing',
      'Repairs',
      'Phone & internet',
      'Bank charges',
      'Shop maintenance',
      'Stationery',
      'Puja / donation',
      'Other',
    ],
    tallyLedgers: {
      sales: 'Sales',
      purchase: 'Purchase',
      cgst: 'Output CGST',
      sgst: 'Output SGST',
      igst: 'Output IGST',
      inputCgst: 'Input CGST',
      inputSgst: 'Input SGST',
      inputIgst: 'Input IGST',
      cash: 'Cash',
      bank: 'Bank',
      upi: 'UPI',
      card: 'Card',
      cheque: 'Cheques in hand',
      roundOff: 'Round off',
      walkIn: 'Walk-in sales',
      expenses: 'Shop expenses',
    },
    autoLockMinutes: 5,
    driveBackup: false,
  };
}
