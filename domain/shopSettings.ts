/**
 * Fixed choices for a shop's settings, as readonly tuples from which types can be drawn.
 */
export const BUSINESS_LINES = ['retail', 'wholesale', 'production', 'repair'] as const;
export type BusinessLine = (typeof BUSINESS_LINES)[number];

/**
 * PricingSettings spells out the same three modes, so a change here must be made there too.
 */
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
